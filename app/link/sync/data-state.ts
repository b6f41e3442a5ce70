import { toBoolean, toInteger } from '#app/base/json.ts'
import { getUserId } from '#app/base/login.ts'
import { CacheAttribute } from '#app/store/cache-attribute.ts'
import { cacheContainsKey, cacheGet, cacheNow, cacheSet } from '#app/store/db-cache.ts'

const versionKey = () => `isar_db_version_${getUserId()}`

/** The version of the data that this phone once got whole; without one nothing is synced. */
export const readDataVersion = () => cacheGet(versionKey(), toInteger)

export const storeDataVersion = (version: number) => cacheSet(versionKey(), version)

export const arrivalKey = 'isDataHere'

/** For pages: until all has come once, what isn't here may still be on its way. */
export const isDataHere = () => cacheNow(arrivalKey) === true

export async function noteArrival() {
  if (!(await cacheContainsKey(arrivalKey))) await cacheSet(arrivalKey, true)
}

/** The user may switch off that changes are sent and fetched by themselves. */
export const isDataSyncOn = async () => (await cacheGet(CacheAttribute.dataSync, toBoolean)) ?? true
