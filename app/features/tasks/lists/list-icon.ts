/** Of a list for which none was chosen. */
export const noIcon = 'icons'

/** Pictures of the app, as an alternative to emojis. */
export const pictures = [
  'baby_icon',
  'baby_bottle',
  'baby_diapers',
  'baby_sleep',
  'heart',
  'mom',
  'dad',
  'grandmother',
  'grandfather',
  'pregnant',
  'preparing',
].map((name) => `assets/svg/${name}.svg`)
