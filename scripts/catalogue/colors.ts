/** Equally light, so that they go together and stand out on white and on black alike. */
const colors = {
  rose: 'E0568B',
  coral: 'E2604F',
  amber: 'C97A12',
  green: '3B9A5C',
  teal: '1F9A94',
  sky: '3389D6',
  indigo: '6B78DE',
  violet: 'A267D6',
  brown: 'A3785A',
  slate: '70869B',
}

export type ColorName = keyof typeof colors

export const colorText = (name: ColorName) => `#FF${colors[name]}`
