import { shallowReactive } from 'vue'
import { tagPattern, toTagName } from '#app/base/hash-tags.ts'
import type { Cancel, Disposable } from '#app/base/lifetime.ts'

type TagSearchCallback = (tags: string[]) => void

/** A text and what is selected in it; without a selection both ends are the cursor. */
export interface TextEdit {
  readonly text: string
  readonly start: number
  readonly end: number
}

const isSameEdit = (a: TextEdit, b: TextEdit) => a.text === b.text && a.start === b.start && a.end === b.end

/** Holds the text of a field and knows its "#" tags. Everything in it is reactive. */
export class QnRichTextEditingController implements Disposable {
  edit: TextEdit = { text: '', start: 0, end: 0 }
  hasFocus = false
  /** Those told last: with their sign, in the order of the text. */
  foundTags: string[] = []
  /** Hear of every change of text or cursor: the tags, or none right after a fresh "#". */
  readonly tagSearchCallbacks: TagSearchCallback[] = []
  private field?: HTMLElement

  constructor() {
    return shallowReactive(this)
  }

  get text() {
    return this.edit.text
  }

  /** Puts the cursor at the end. */
  set text(text: string) {
    this.change({ text, start: text.length, end: text.length })
  }

  get isHashBeforeCursor() {
    const { text, start } = this.edit
    return /[＃#]$/.test(text.slice(0, start))
  }

  /** The cursor stands in a tag or right after a hash sign. */
  get isTagSelection() {
    const { text, start } = this.edit
    const isInside = ({ index, 0: tag }: RegExpExecArray) => start > index && start <= index + tag.length
    return this.isHashBeforeCursor || [...text.matchAll(tagPattern)].some(isInside)
  }

  /** In place of what is selected. */
  insert(words: string) {
    const { text, start, end } = this.edit
    const cursor = start + words.length
    this.change({ text: text.slice(0, start) + words + text.slice(end), start: cursor, end: cursor })
  }

  /** Puts the tag in place of the half-typed one at the cursor, or else of what is selected. */
  insertTextSelectionTag(name: string) {
    const { text, start, end } = this.edit
    const typed = text.slice(0, start).match(/[＃#][^\s＃#]*$/)
    const rest = text.slice(start).match(/^[^\s＃#]*/)![0]
    const from = typed ? typed.index! : start
    const until = typed ? start + rest.length : end
    const tag = `#${toTagName(name)} `
    const cursor = from + tag.length
    this.change({ text: text.slice(0, from) + tag + text.slice(until), start: cursor, end: cursor })
  }

  change(edit: TextEdit) {
    if (isSameEdit(edit, this.edit)) return
    this.edit = edit
    this.tellTags()
  }

  removeTagSearchCallback(callback: TagSearchCallback) {
    const index = this.tagSearchCallbacks.indexOf(callback)
    if (index >= 0) this.tagSearchCallbacks.splice(index, 1)
  }

  focus() {
    this.field?.focus()
  }

  blur() {
    this.field?.blur()
  }

  attach(field: HTMLElement): Cancel {
    const listening = new AbortController()
    this.field = field
    field.addEventListener('focus', () => (this.hasFocus = true), listening)
    field.addEventListener('blur', () => (this.hasFocus = false), listening)
    return () => {
      listening.abort()
      if (this.field !== field) return
      this.field = undefined
      this.hasFocus = false
    }
  }

  dispose() {
    this.tagSearchCallbacks.length = 0
  }

  private tellTags() {
    const isFresh = this.isHashBeforeCursor
    if (!isFresh) this.foundTags = this.text.match(tagPattern) ?? []
    for (const callback of this.tagSearchCallbacks) callback(isFresh ? [] : this.foundTags)
  }
}
