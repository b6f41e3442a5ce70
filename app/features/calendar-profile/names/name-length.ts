/** Characters that a name may have, or what somebody is to the child. */
export const nameLength = 20
