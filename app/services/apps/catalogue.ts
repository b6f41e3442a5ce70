import { toMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { apps, DbApps, getApp } from '#app/data/apps/db-apps.ts'
import { saveAll } from '#app/store/row.ts'

/** Takes over the record types that are newer than the stored ones. None is ever taken away. */
export async function appSyncToDb(list: readonly DbApps[]) {
  const newer = list.filter(({ id, updatedAt }) => {
    const stored = getApp(id)
    return !stored || (updatedAt ?? '') > (stored.updatedAt ?? '')
  })
  if (newer.length) await saveAll(newer)
}

/** The first start waits for the record types that come with the app; later ones update them meanwhile. */
export async function initApps() {
  const isFirstStart = apps.all.length === 0
  const importing = importPackagedApps()
  if (isFirstStart) await importing
}

async function importPackagedApps() {
  try {
    const response = await fetch('/assets/apps_list.json')
    await appSyncToDb(DbApps.fromJsonArray(toMap(await response.text())?.apps))
  } catch (error) {
    debugLog('The record types that come with the app could not be read', { error, tag: 'apps' })
  }
}
