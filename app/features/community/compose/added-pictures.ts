import { shallowReactive } from 'vue'
import { debugLog } from '#app/base/log.ts'
import { AttachFile } from '#app/data/file/attach-file.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { reviveDropped, waitingFiles } from '#app/data/file/waiting-files.ts'
import { dropShots, pickMultiCamera, pickTessalyAssets } from '#app/features/photo-picker/index.ts'
import { uploadNow } from '#app/link/files/upload-now.ts'
import { AssetKinds } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'

const { post } = DbFileInfoSourceType
const mostAtOnce = 16

type Files = Iterable<DbFileInfo> | AsyncIterable<DbFileInfo>

/**
 * The pictures of a post or a comment that is being written. They go up one after another from the moment they are
 * added. They lie in no calendar: everybody is to see them.
 */
export class AddedPictures {
  /** In the order in which they will be shown. */
  all: readonly AttachFile[] = []
  /** While some are chosen, copied or looked up. */
  private adding?: Promise<void>
  private queue: Promise<unknown> = Promise.resolve()

  constructor() {
    return shallowReactive(this)
  }

  /** They are known before the pictures have arrived there. */
  get addresses() {
    return this.all.map((picture) => picture.getNetworkUri())
  }

  /** Neither there nor to come. */
  get isEmpty() {
    return !this.all.length && !this.adding
  }

  choose() {
    return this.during(async () => {
      const assets = await pickTessalyAssets({ maxAssets: mostAtOnce, kinds: AssetKinds.image | AssetKinds.video })
      await this.addAll(filesOfAssets(assets ?? [], undefined, post))
    })
  }

  shoot() {
    return this.during(async () => {
      const shots = await pickMultiCamera(undefined, post)
      if (!shots) return
      await this.addAll(shots)
      await dropShots()
    })
  }

  /** Those of a post that is changed, in its order. */
  show(addresses: readonly string[]) {
    const known = new Map(this.all.map((picture) => [picture.getNetworkUri(), picture]))
    this.all = addresses.map((address) => known.get(address) ?? new AttachFile(address))
  }

  /** What hadn't arrived when the app ended goes on. */
  bringBack(addresses: readonly string[]) {
    this.show(addresses)
    return this.during(() => this.sendWaiting())
  }

  move(from: number, to: number) {
    this.all = this.all.toSpliced(from, 1).toSpliced(to, 0, this.all[from]!)
  }

  release(pictures: readonly AttachFile[]) {
    this.all = this.all.filter((picture) => !pictures.includes(picture))
  }

  /** Answers whether the server has the picture, after those that were asked for before. */
  send(picture: AttachFile): Promise<boolean> {
    if (hasFailed(picture)) picture.file!.progress = 0
    const sent = this.queue.then(() => this.upload(picture))
    this.queue = sent
    return sent
  }

  /** Whether the server has them all. What has failed is tried once more. */
  async arrive() {
    await this.settled()
    for (const file of await reviveDropped(this.addresses)) this.attach(file)
    for (const picture of this.all) if (!(await this.send(picture))) return false
    return true
  }

  /** All that is to be there is there. */
  async settled() {
    await this.adding
  }

  private during(add: () => Promise<void>) {
    return (this.adding ??= add().finally(() => (this.adding = undefined)))
  }

  private async sendWaiting() {
    for (const file of await waitingFiles(this.addresses)) void this.send(this.attach(file))
  }

  /** In place of the mere address. */
  private attach(file: DbFileInfo) {
    const picture = new AttachFile(file)
    this.all = this.all.map((one) => (one.getNetworkUri() === file.getNetworkUri() ? picture : one))
    return picture
  }

  private async addAll(files: Files) {
    for await (const file of files) await this.add(file)
  }

  private async add(file: DbFileInfo) {
    if (this.addresses.includes(file.getNetworkUri())) return
    if (!file.isSync) await Object.assign(file, { isPermanentSync: true }).save()
    const picture = new AttachFile(file)
    this.all = [...this.all, picture]
    void this.send(picture)
  }

  private async upload(picture: AttachFile) {
    const { file } = picture
    if (!file || isStored(picture)) return true
    if (!this.all.includes(picture)) return false
    const isSent = await trySending(file)
    file.progress = isSent ? 1 : undefined
    return isSent
  }
}

const isStored = ({ file }: AttachFile) => !file || file.isSync || file.progress === 1

/** Neither there nor on its way. */
export const hasFailed = (picture: AttachFile) => !isStored(picture) && picture.progress === undefined

async function trySending(file: DbFileInfo) {
  try {
    return await uploadNow(file)
  } catch (error) {
    debugLog('A picture is not on the server', { error, tag: 'community' })
    return false
  }
}
