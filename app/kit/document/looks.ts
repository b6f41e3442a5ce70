/*
 * Turns the formats of lines, texts and links into the HTML attributes they are drawn with.
 * Classes come from fixed names, while colours, sizes and addresses have to pass a check before
 * they are used. The look of a link is folded into that of its text.
 */
import { getColor, toCss } from '#app/base/colors.ts'
import { toText, type JsonMap } from '#app/base/json.ts'
import { clamp } from '#app/base/numbers.ts'

type Look = Record<string, string>

/**
 * Letters alone can't end one declaration and begin another: 'red; position: fixed' fails at its
 * semicolon.
 */
const colorName = /^[a-z]+$/i

/** As colours are stored, or a name. */
function readColor(value: unknown) {
  const text = toText(value) ?? ''
  return toCss(getColor(text)) ?? (colorName.test(text) ? text : undefined)
}

/**
 * Bound to the start, so an address with a space before its scheme is refused as well.
 */
const linkForm = /^(https?|mailto|tel):/i

/** Others' words lead to web pages, letters and calls, and nowhere else. */
export const linkLook = (address: unknown): Look =>
  typeof address === 'string' && linkForm.test(address)
    ? { class: 'link', href: address, target: '_blank', rel: 'noopener noreferrer' }
    : {}

/** Only what the app knows is drawn, so that no document reaches the page's style by its own words. */
export function textLook({ color, background, size, script, link, ...formats }: JsonMap): Look {
  // A missing size or a word such as 'small' becomes NaN, which fails both comparisons below.
  // Words have classes of their own instead.
  const pixels = Number(size)
  const style = [
    ['color', readColor(color)],
    ['background-color', readColor(background)],
    ['font-size', pixels >= 8 && pixels <= 96 ? `${pixels}px` : undefined],
  ].flatMap(([name, value]) => (value ? [`${name}: ${value}`] : []))
  const names = ['bold', 'italic', 'underline', 'strike', 'code'].filter((name) => formats[name])
  if (script === 'sub' || script === 'super') names.push(script)
  if (size === 'small' || size === 'large' || size === 'huge') names.push(size)
  // The link's class is taken out to join the others; spread with the rest it would overwrite
  // them.
  const { class: name = '', ...leading } = linkLook(link)
  return { class: [...names, name].join(' ').trim(), style: style.join('; '), ...leading }
}

const aligns = ['center', 'right', 'justify']
const lists = ['ordered', 'bullet', 'checked', 'unchecked']

export function lineLook({ header, list, align, indent, ...formats }: JsonMap): Look {
  const names = ['blockquote', 'code-block'].filter((name) => formats[name])
  if (Number(header) >= 1 && Number(header) <= 6) names.push(`h${Number(header)}`)
  if (lists.includes(String(list))) names.push('item', String(list))
  if (aligns.includes(String(align))) names.push(String(align))
  // NaN from a missing or unreadable indent becomes 0. An indent of 2.7 gives 2, and -3 gives 0.
  const depth = clamp(Math.trunc(Number(indent)) || 0, 0, 8)
  return { class: names.join(' '), style: `--depth: ${depth}` }
}
