import { webAddress } from '#app/base/addresses.ts'
import { toMap } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { toNetworkAddress } from '#app/data/file/file-reference.ts'
import { VoiceRecordContext } from '#app/data/menstruation/voice-record-context.ts'

/** What a post or a comment says, read from its `content` when first asked for, and anew when that changes. */
export class PostBody {
  private text?: string
  private context = new VoiceRecordContext()
  private files: DbFileInfo[] = []

  of(content: string | undefined) {
    if (content !== this.text) {
      this.text = content
      Object.assign(this, readBody(content ?? ''))
    }
    return { context: this.context, files: this.files }
  }
}

/** A body that is broken says nothing. */
function readBody(content: string) {
  try {
    const context = readContext(content)
    return { context, files: context.images.map(toFile) }
  } catch (error) {
    debugLog('A post can not be read', { error, tag: 'community' })
    return { context: new VoiceRecordContext(), files: [] }
  }
}

const toFile = (address: string) =>
  new DbFileInfo(DbFileInfoSourceType.networkImage, { networkUri: toNetworkAddress(address) })

/** Old posts are plain text. Strangers' pictures come from the web alone. */
function readContext(content: string) {
  const json = toMap(content)
  if (!json) return VoiceRecordContext.of({ say: content.trimStart().startsWith('{') ? '' : content.trim() })
  const context = VoiceRecordContext.fromJson(json)
  context.images = context.images.filter((address) => webAddress(address))
  return context
}
