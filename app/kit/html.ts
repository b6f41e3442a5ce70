import DOMPurify from 'dompurify'
import { marked } from 'marked'

/** No styles, names or forms: foreign text must not look like a part of the app. */
const rules = {
  USE_PROFILES: { html: true },
  FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog'],
  FORBID_ATTR: ['style', 'class', 'id', 'name'],
}

/** Others' words lead neither into the app nor to a call. */
const linkAddress = /^(https?|mailto):/i

DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  if (node instanceof HTMLImageElement && !isOwn(node)) node.replaceWith(node.alt)
  if (!linkAddress.test(node.getAttribute('href') ?? '')) return node.removeAttribute('href')
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'noopener noreferrer')
})

/** The page loads no pictures from elsewhere. */
const isOwn = ({ src }: HTMLImageElement) => src.startsWith(`${location.origin}/`)

/** The only door through which HTML from others comes into a page. Import this file lazily, or use `MarkdownText`. */
const cleanHtml = (html: string) => DOMPurify.sanitize(html, rules)

/** In Chinese no blank ends an address: 看看https://example.com，很有用. An invisible one does, until it is read. */
const blank = '\uFEFF'
const endAddresses = (text: string) => text.replace(/(?<!\]\(|\]: |<)(?:https?:\/\/|www\.)[!-~]+/g, `$&${blank}`)

export const markdownToHtml = (text: string) =>
  cleanHtml(marked.parse(endAddresses(text), { async: false, breaks: true }).replaceAll(blank, ''))
