import { shallowReactive } from 'vue'
import { joinDocuments } from '#app/data/document/join-documents.ts'
import type { Operation } from '#app/data/document/document.ts'
import { isSame } from '#app/store/merge.ts'
import { DeltaEditor } from './delta-editor.ts'

/** What isn't stored yet, and what its writer began with. */
export interface TextEdit {
  agreed: Operation[]
  document: Operation[]
}

/** The rich text of a record while it is read or written here, and others may write it, too. */
export class SharedText {
  readonly editor = new DeltaEditor()
  /** What record and editor had in common last. */
  agreed = this.editor.document
  private readonly isOpen: boolean

  /** An open text is stored again and again while it is written. */
  constructor({ isOpen = false } = {}) {
    this.isOpen = isOpen
    return shallowReactive(this)
  }

  /** Nothing while the record says the same. */
  get edit(): TextEdit | undefined {
    const { agreed, editor: { document } } = this
    return isSame(agreed, document) ? undefined : { agreed, document }
  }

  /** The app ended in the middle of it. */
  goOn({ agreed, document }: TextEdit) {
    this.agreed = agreed
    this.editor.document = document
  }

  /** What others have written comes in beside what is being written here, between two words. */
  hear(stored: Operation[]) {
    const { editor } = this
    editor.onComposed = editor.isComposing ? () => this.hear(stored) : () => {}
    if (editor.isComposing) return
    editor.update(this.joinedWith(stored))
    this.agreed = new DeltaEditor(stored).document
  }

  /** What is to be stored: what is written here beside what others have stored by now. */
  joinedWith(stored: Operation[]) {
    const theirs = new DeltaEditor(stored).document
    const { agreed, isOpen, editor: { document: ours } } = this
    if (isSame(ours, agreed)) return stored
    if (isSame(theirs, agreed) || isSame(theirs, ours)) return ours
    return joinDocuments({ known: [agreed], ours, theirs, isOpen })
  }
}
