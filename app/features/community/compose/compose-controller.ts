import type { AttachFile } from '#app/data/file/attach-file.ts'
import { deleteFile } from '#app/data/file/local-copy.ts'
import { BaseController } from '#app/kit/controller.ts'
import { keepDraft } from '#app/kit/fields/keep-draft.ts'
import type { QnRichTextEditingController } from '#app/kit/fields/rich-text-editing-controller.ts'
import type { DbDraft } from '#app/store/db-drafts.ts'
import { AddedPictures } from './added-pictures.ts'

export interface Written {
  text: string
  images: readonly string[]
}

/** Words and pictures for everybody. What isn't sent yet outlives the app. */
export abstract class ComposeController<Argv = unknown, Answer = unknown> extends BaseController<Argv, Answer> {
  abstract readonly field: QnRichTextEditingController
  readonly pictures = new AddedPictures()
  isSending = false
  protected draft!: DbDraft

  get written(): Written {
    return { text: this.field.text, images: this.pictures.addresses }
  }

  get isEmpty() {
    return !this.field.text && this.pictures.isEmpty
  }

  protected keepAs(name: string) {
    this.draft = keepDraft(this, name, () => this.written, (written) => this.bringBack(written))
  }

  protected bringBack({ text, images }: Written) {
    this.field.text = text
    return this.pictures.bringBack(images)
  }

  /** One at a time, however often the user taps. */
  async send() {
    if (this.isSending) return false
    this.isSending = true
    try {
      return await this.submit()
    } finally {
      this.isSending = false
    }
  }

  /** Answers whether the server has it. Until then everything stays as it was written. */
  protected abstract submit(): Promise<boolean>

  /** The file goes, too, unless something else shows it. */
  async removePicture(picture: AttachFile) {
    this.pictures.release([picture])
    await this.draft.save()
    if (picture.file) await deleteFile(picture.file)
  }
}
