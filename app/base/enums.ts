/**
 * An enum is a const object whose values are its wire names, with a type of the same name:
 *
 *   export const Weekday = { first: 'monday', last: 'sunday' } as const
 *   export type Weekday = EnumOf<typeof Weekday>
 */
export type EnumOf<Members extends Record<string, string>> = Members[keyof Members]

/** The member with this wire name; others, null and the empty text give undefined. */
export const toEnum = <T extends string>(name: unknown, members: Record<string, T>): T | undefined =>
  name === '' ? undefined : Object.values(members).find((member) => member === name)
