import { closeHistory, history, redo, redoDepth, undo, undoDepth } from 'prosemirror-history'
import { Slice } from 'prosemirror-model'
import { EditorState, type Transaction } from 'prosemirror-state'
import { EditorView, type NodeViewConstructor } from 'prosemirror-view'
import Delta from 'quill-delta'
import { shallowReactive } from 'vue'
import { clock } from '#app/base/clock.ts'
import type { JsonMap } from '#app/base/json.ts'
import { changeOf, lineReader } from '#app/data/document/compare-lines.ts'
import type { Operation } from '#app/data/document/document.ts'
import { changePage, selectIn, type Range } from './changes.ts'
import { toDelta, toOffset, toPage, toPosition } from './codec.ts'
import { clearFormats, formatsAt, setFormat } from './formats.ts'
import { input, markSelection } from './input.ts'
import { keys } from './keys.ts'
import { schema } from './schema.ts'

export type { Range }

const plugins = [history(), ...keys]

const newState = (document: Operation[]) => EditorState.create({ doc: toPage(new Delta(document)), plugins })

/** A document that is being read or written, with or without its view. Its fields are reactive. */
export class DeltaEditor {
  private state: EditorState
  private view?: EditorView
  private _isReadOnly = false
  /** Hears that a composed word is there. */
  onComposed = () => {}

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
    return this.state.doc.content.size - this.state.doc.childCount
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

  select(range: Range) {
    this.run(selectIn(this.state.tr, range).scrollIntoView())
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

  /** Sets a format of the selected text or lines, or of what is typed next; without a value, or with false, it is taken away. */
  format(name: string, value?: unknown) {
    this.run(setFormat(this.state, name, value))
  }

  clearFormats() {
    this.run(clearFormats(this.state))
  }

  /**
   * Puts something in place of the selection, and the cursor behind it. The line that it is put into keeps its formats,
   * what stands behind a line break gets those of the new.
   */
  insert(operations: Operation[]) {
    const { content } = toPage(new Delta(operations))
    const isBroken = String(operations.at(-1)?.insert).endsWith('\n')
    const lines = isBroken ? content.addToEnd(schema.nodes.line!.create()) : content
    this.run(closeHistory(this.state.tr).replaceSelection(new Slice(lines, 1, 1)).scrollIntoView())
  }

  /** In one step that can be undone. The cursor comes to stand behind the new. */
  replace({ start, end }: Range, operations: Operation[]) {
    const change = new Delta().retain(start).concat(new Delta(operations)).delete(end - start)
    const cursor = start + new Delta(operations).length()
    this.run(selectIn(changePage(closeHistory(this.state.tr), change), { start: cursor, end: cursor }))
  }

  /** Shows what others have made of the document. The cursor stays at its words, and undo leaves theirs alone. */
  update(document: Operation[]) {
    const linesOf = lineReader()
    const change = changeOf(linesOf(this.document), linesOf(toDelta(toPage(new Delta(document))).ops as Operation[]))
    const [start, end] = [this.selection.start, this.selection.end].map((offset) => change.transformPosition(offset)) as [number, number]
    this.run(selectIn(changePage(this.state.tr, change), { start, end }).setMeta('addToHistory', false))
  }

  /** The browser would tear a word that is being composed if anything changed meanwhile. */
  get isComposing() {
    return this.view?.composing ?? false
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
      decorations: (state) => (this.view?.hasFocus() ? undefined : markSelection(state)),
      ...input,
      dispatchTransaction: (change) => this.run(change),
    })
    // Some milliseconds later the view has read the word, too.
    page.addEventListener('compositionend', () => void clock.after(30, () => this.onComposed()))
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
}
