/** The named colour schemes in the order in which they are offered: primary and secondary colour. */
const schemes = {
  material: ['#6448c8', '#149c92'],
  materialHc: ['#2a12b4', '#0c7a72'],
  blue: ['#2470d8', '#58a6f0'],
  indigo: ['#3a4bb0', '#6f80dc'],
  hippieBlue: ['#4a8fb0', '#d4745c'],
  aquaBlue: ['#2f9fc4', '#7fcfd8'],
  brandBlue: ['#3562d6', '#f2a23c'],
  deepBlue: ['#1d2c68', '#4670b4'],
  sakura: ['#d86c94', '#f0a8b8'],
  mandyRed: ['#d04a5c', '#5a9ab4'],
  red: ['#d03434', '#e87a50'],
  redWine: ['#96284a', '#c87a68'],
  purpleBrown: ['#5c3a50', '#a87c64'],
  green: ['#3c8c48', '#86b84c'],
  money: ['#2c7c5a', '#94ac54'],
  jungle: ['#24603c', '#b4903c'],
  greyLaw: ['#5c6a7c', '#b49a5c'],
  wasabi: ['#7c8c2c', '#d4b43c'],
  gold: ['#b8862c', '#dcb864'],
  mango: ['#d88424', '#ecb83c'],
  amber: ['#dc9a10', '#ecc450'],
  vesuviusBurn: ['#b0502c', '#3c8478'],
  deepPurple: ['#50309c', '#8c60c8'],
  ebonyClay: ['#2c3a48', '#5c9094'],
  barossa: ['#4a2444', '#3c8070'],
  shark: ['#23262c', '#d06c44'],
  bigStone: ['#1c2f44', '#a07c54'],
  damask: ['#b8684c', '#dca060'],
  bahamaBlue: ['#145c90', '#e08c44'],
  mallardGreen: ['#2c4a30', '#8ca05c'],
  espresso: ['#4c3228', '#9c7458'],
  outerSpace: ['#24383c', '#8c5c48'],
  blueWhale: ['#083c50', '#dc7c4c'],
  sanJuanBlue: ['#304c6c', '#c87068'],
  rosewood: ['#642028', '#b88460'],
  blumineBlue: ['#205868', '#c08454'],
  lightBlue: ['#48a8e4', '#94d4f0'],
  materialBaseline: ['#6a54a0', '#7c5a70'],
  verdunHemlock: ['#4c6424', '#5c6048'],
  dellGenoa: ['#38681c', '#186c64'],
  redM3: ['#b83030', '#a45c50'],
  pinkM3: ['#b83068', '#a4586c'],
  purpleM3: ['#8c38a4', '#745c80'],
  indigoM3: ['#4c5cac', '#5c6080'],
  blueM3: ['#2068b0', '#54647c'],
  cyanM3: ['#107084', '#4c686c'],
  tealM3: ['#106c60', '#4c6860'],
  greenM3: ['#206c2c', '#54684c'],
  limeM3: ['#5c6810', '#60643c'],
  yellowM3: ['#746010', '#6c6040'],
  orangeM3: ['#905010', '#785c44'],
  deepOrangeM3: ['#b04018', '#7c5848'],
  blackWhite: ['#1a1a1a', '#6a6a6a'],
  greys: ['#5a5c60', '#909498'],
  sepia: ['#7c5c3c', '#b09068'],
  shadBlue: ['#2c60e0', '#7ca0ec'],
  shadGray: ['#3c4450', '#9ca4b0'],
  shadGreen: ['#20904c', '#7cc498'],
  shadNeutral: ['#404040', '#a4a4a4'],
  shadOrange: ['#e06420', '#f0a478'],
  shadRed: ['#d42c30', '#ec8488'],
  shadRose: ['#dc2c50', '#f08ca0'],
  shadSlate: ['#3c4c60', '#98a8b8'],
  shadStone: ['#54504c', '#aca8a0'],
  shadViolet: ['#6c3ce0', '#a88cec'],
  shadYellow: ['#d09c10', '#ecd070'],
  shadZinc: ['#44444c', '#a0a0a8'],
  custom: ['#6a54a0', '#b098d8'],
} as const

/**
 * Taken from the keys above, so a scheme added there is a valid name at once, and one removed
 * shows up as a type error wherever it is still written out.
 */
type SchemeName = keyof typeof schemes

export interface ColorScheme {
  name: SchemeName
  primary: string
  secondary: string
  /** Pale, for whole cards. */
  container: string
}

/**
 * Leaves 78% white: #1a1a1a gives about #cdcdcd, since 26 × 0.22 + 255 × 0.78 ≈ 205. The result is
 * a CSS expression that the browser works out, so it fits in styles but can't be parsed as a hex
 * colour.
 */
const mixWithWhite = (colour: string) => `color-mix(in srgb, ${colour} 22%, white)`

/**
 * `Object.entries` keeps the order in which the keys are written, so moving a line above moves the
 * scheme in the offer. The list is built once and its objects are shared: changing one changes it
 * for everybody. `custom` has a fixed container; mixed like the others, its primary #6a54a0 would
 * give about #ded9ea instead of #eaddff.
 */
export const colorSchemes: ColorScheme[] = Object.entries(schemes).map(([name, [primary, secondary]]) => ({
  name: name as SchemeName,
  primary,
  secondary,
  container: name === 'custom' ? '#eaddff' : mixWithWhite(primary),
}))

/**
 * Names must match exactly, including case: 'blueM3' is found, 'bluem3' isn't. An unknown name
 * gives undefined just as a missing one does, so the fallback is up to the caller.
 */
export const findColorScheme = (name: string | undefined) => colorSchemes.find((scheme) => scheme.name === name)
