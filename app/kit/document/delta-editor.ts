import { closeHistory, history, redo, redoDepth, undo, undoDepth } from 'prosemirror-history'
import { EditorState, TextSelection, type Transaction } from 'prosemirror-state'
import { ReplaceStep } from 'prosemirror-transform'
import { EditorView, type NodeViewConstructor } from 'prosemirror-view'
import Delta from 'quill-delta'
import { shallowReactive } from 'vue'
import type { JsonMap } from '#app/base/json.ts'
import type { Operation } from '#app/data/document/document.ts'
import { toDelta, toOffset, toPage, toPosition } from './codec.ts'
import { clearFormats, formatsAt, setFormat } from './formats.ts'
import { input } from './input.ts'
import { keys } from './keys.ts'

/** From one place in a document to another. Every letter, embed and line break counts as one. */
export interface Range {
  start: number
  end: number
}

const plugins = [history(), ...keys]

const newState = (document: Operation[]) => EditorState.create({ doc: toPage(new Delta(document)), plugins })

/** A document that is being read or written, with or without its view. Its fields are reactive. */
export class DeltaEditor {
  private state: EditorState
  private view?: EditorView
  private _isReadOnly = false

  constructor(document: Operation[] = []) {
    this.state = newState(document)
    return shallowReactive(this)
  }

  /** The same array until something is changed. */
  get document() {
    return toDelta(this.state.doc).ops as Operation[]
  }

  /** Another document: what was done to the last one can't be undone any more. */
  set document(document) {
    this.show(newState(document))
  }

  get isReadOnly() {
    return this._isReadOnly
  }

  set isReadOnly(isReadOnly) {
    this._isReadOnly = isReadOnly
    this.view?.setProps({ editable: () => !isReadOnly })
  }

  /** With the line break at its end. */
  get length() {
    return toDelta(this.state.doc).length()
  }

  /** An embed is one "\uFFFC" in it. */
  get text() {
    return this.state.doc.textBetween(0, this.state.doc.content.size, '\n', '\uFFFC')
  }

  get isEmpty() {
    return !this.text.trim()
  }

  get selection(): Range {
    const { doc, selection } = this.state
    return { start: toOffset(doc, selection.from), end: toOffset(doc, selection.to) }
  }

  select({ start, end }: Range) {
    const { doc, tr } = this.state
    this.run(tr.setSelection(TextSelection.create(doc, toPosition(doc, start), toPosition(doc, end))).scrollIntoView())
  }

  /** The line around a place, with its line break. */
  lineAt(offset: number): Range {
    const $place = this.state.doc.resolve(toPosition(this.state.doc, offset))
    const start = toOffset(this.state.doc, $place.start())
    return { start, end: start + $place.parent.content.size + 1 }
  }

  slice({ start, end }: Range) {
    return toDelta(this.state.doc).slice(start, end).ops as Operation[]
  }

  /** Those that everything selected has, such as `{ bold: true, list: 'bullet' }`. */
  get formats(): JsonMap {
    return formatsAt(this.state)
  }

  /** Sets a format of the selected text or lines, or of what is typed next; without a value it is taken away. */
  format(name: string, value?: unknown) {
    this.run(setFormat(this.state, name, value))
  }

  clearFormats() {
    this.run(clearFormats(this.state))
  }

  /** Puts something in place of the selection, and the cursor behind it. */
  insert(operations: Operation[]) {
    this.replace(this.selection, operations)
  }

  /** In one step that can be undone. The cursor comes to stand behind the new. */
  replace({ start, end }: Range, operations: Operation[]) {
    const change = new Delta().retain(start).concat(new Delta(operations)).delete(end - start)
    const cursor = start + new Delta(operations).length()
    this.run(this.changed(closeHistory(this.state.tr), change, cursor))
  }

  /** Words that come in one by one run on at the end of the document. */
  append(words: string) {
    const change = new Delta().retain(this.length - 1).insert(words)
    this.run(this.changed(this.state.tr, change))
  }

  /** Shows what others have made of the document. The cursor stays at its words, and undo leaves theirs alone. */
  update(document: Operation[]) {
    const change = toDelta(this.state.doc).diff(toDelta(toPage(new Delta(document))))
    this.run(this.changed(this.state.tr, change).setMeta('addToHistory', false))
  }

  get canUndo() {
    return undoDepth(this.state) > 0
  }

  get canRedo() {
    return redoDepth(this.state) > 0
  }

  undo() {
    undo(this.state, (change) => this.run(change))
  }

  redo() {
    redo(this.state, (change) => this.run(change))
  }

  focus() {
    this.view?.focus()
  }

  blur() {
    this.view?.dom.blur()
  }

  /** For the view alone. */
  enter(page: HTMLElement, embed: NodeViewConstructor) {
    this.view = new EditorView({ mount: page }, {
      state: this.state,
      editable: () => !this._isReadOnly,
      nodeViews: { embed },
      ...input,
      dispatchTransaction: (change) => this.run(change),
    })
  }

  removeAt(position: number) {
    const start = toOffset(this.state.doc, position)
    this.replace({ start, end: start + 1 }, [])
  }

  leave() {
    this.view?.destroy()
    this.view = undefined
  }

  private run(change: Transaction) {
    this.show(this.state.apply(change))
  }

  private show(state: EditorState) {
    this.state = state
    this.view?.updateState(state)
  }

  /** Changes as little of the page as it can: what stays isn't drawn anew. */
  private changed(transaction: Transaction, change: Delta, cursor?: number) {
    const { doc } = transaction
    const { start, end } = this.selection
    const next = toPage(toDelta(doc).compose(change))
    const from = doc.content.findDiffStart(next.content)
    if (from === null) return transaction
    const ends = doc.content.findDiffEnd(next.content)!
    const overlap = Math.max(from - Math.min(ends.a, ends.b), 0)
    transaction.step(new ReplaceStep(from, ends.a + overlap, next.slice(from, ends.b + overlap)))
    const places = cursor === undefined ? [start, end].map((place) => change.transformPosition(place)) : [cursor, cursor]
    const [anchor, head] = places.map((place) => toPosition(transaction.doc, place))
    return transaction.setSelection(TextSelection.create(transaction.doc, anchor!, head))
  }
}
