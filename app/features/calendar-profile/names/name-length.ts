/** Characters that a name may have. */
export const nameLength = 20
