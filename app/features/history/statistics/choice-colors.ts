const names = [
  'red',
  'pink',
  'purple',
  'deep-purple',
  'indigo',
  'blue',
  'light-blue',
  'cyan',
  'teal',
  'green',
  'light-green',
  'lime',
  'yellow',
  'amber',
  'orange',
  'deep-orange',
  'brown',
  'blue-grey',
]

/** The colour of a form's choice at this place, for CSS. Every second one is paler, so that neighbours differ. */
export function colorOfChoice(index: number) {
  const place = index % names.length
  const color = `var(--${names[place]}-500)`
  return place % 2 ? color : `color-mix(in srgb, ${color} 80%, transparent)`
}
