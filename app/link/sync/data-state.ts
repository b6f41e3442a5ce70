import { defineProcedure } from '#app/store/procedure.ts'
import { putPosition, readPositions } from './positions.ts'

/** Stands beside the tables' positions. */
const version = 'isar_db_version'

const putDataVersion = defineProcedure('putDataVersion', (tx, { userId, lastId }: { userId: number; lastId: number }) =>
  putPosition(tx, { userId, table: version, lastId }),
)

/** The version of the data that this phone once got whole; without one nothing is synced. */
export const readDataVersion = async (userId: number) => (await readPositions(userId)).get(version)

export const storeDataVersion = (userId: number, lastId: number) => putDataVersion({ userId, lastId })
