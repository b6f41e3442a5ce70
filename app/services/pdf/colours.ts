/**
 * Colours for the PDF; the cover's ground fades from pink to lightPink.
 */
export const colours = {
  pink: '#FF93B1',
  lightPink: '#FFC0D3',
  date: '#757575',
  footer: '#9E9E9E',
}
