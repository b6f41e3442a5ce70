/** What tells rows apart: any value that stays the same for the same row. */
export type RowKey = unknown

/** A stored row is one object wherever it is shown. */
export const identityOf = (row: object): RowKey => row
