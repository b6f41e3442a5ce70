let loginUserId: number | undefined

/** Only the session tells who is logged in, in every thread. */
export function setLoginUserId(userId: number | undefined) {
  loginUserId = userId
}

export const getLoginUserId = () => loginUserId

/** 0 when nobody is logged in. */
export const getUserId = () => loginUserId ?? 0

export const isLogin = () => loginUserId !== undefined

/** The key of a value that each user has for himself. */
export const addUserId = (key: string) => (key === '' ? '' : `${key}_${loginUserId ?? null}`)
