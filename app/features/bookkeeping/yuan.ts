/** Sums of many amounts are off by a hair. */
export const toCents = (yuan: number) => Math.round(yuan * 100)

/** "38.00" */
export const toYuan = (amount = 0) => (toCents(amount) / 100).toFixed(2)
