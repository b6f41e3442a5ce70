import { getTags } from '#app/base/hash-tags.ts'
import { toBoolean, toInteger, toList, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { isVideo } from '#app/data/file/file-reference.ts'
import { DbMenstruationContextBase } from './context-base.ts'

export const voiceForms = [
  'voice_record',
  'voice_record_audio',
  'voice_record_lbs',
  'voice_record_image',
  'voice_record_video',
] as const

/** In the address of a recording that is on the server. */
const uploadedMark = 'b=1'
const analysisMark = '&is_need_analyze=1'

/** A text with photos and a voice recording; posts and comments carry one, too. */
export class VoiceRecordContext extends DbMenstruationContextBase {
  static readonly typeName = 'VoiceRecordContext'
  say = ''
  /** File references of photos, videos and live photos, in the order in which they are shown. */
  images: string[] = []
  audioPath = ''
  /** False for texts that nobody wants the assistant to read. */
  textIsNeedAiAnalysis = true
  tags: string[] = []
  /** Offsets in milliseconds. */
  markDate: number[] = []

  static of(values: Partial<VoiceRecordContext>) {
    return Object.assign(new VoiceRecordContext(), values)
  }

  /** Reads a payload that stands alone, or finds it under the name of one of its forms. */
  static fromJson(json: JsonMap) {
    const form = 'say' in json ? undefined : voiceForms.find((form) => form in json)
    const fields = form ? (toMap(json[form]) ?? {}) : json
    return VoiceRecordContext.of({
      say: (toText(fields.say) ?? '').trim(),
      images: toList(fields.images, String),
      audioPath: toText(fields.audio_path) ?? '',
      tags: toList(fields.tags, String),
      textIsNeedAiAnalysis: toBoolean(fields.text_is_need_ai_analysis) ?? true,
      markDate: toList(fields.mark_date, (seconds) => (toInteger(seconds) ?? 0) * 1000),
    })
  }

  override toJson(): JsonMap {
    return {
      say: this.say,
      images: this.images,
      audio_path: this.audioPath,
      tags: this.tags,
      text_is_need_ai_analysis: this.textIsNeedAiAnalysis,
      ...(this.markDate.length && { mark_date: this.markDate.map((offset) => Math.trunc(offset / 1000)) }),
    }
  }

  isEmpty() {
    return !this.say.trim() && !this.images.length && !this.audioPath
  }

  isAudio() {
    return this.audioPath !== ''
  }

  hasAttachments() {
    return this.getAttachments().length > 0
  }

  /** The references of files that must reach the server before the record. */
  getAttachments(): string[] {
    return this.isAudioWaiting() ? [...this.images, this.audioPath] : this.images
  }

  /** The recording isn't on the server yet. */
  isAudioWaiting() {
    return this.isAudio() && !this.audioPath.includes(uploadedMark)
  }

  /** The assistant is to look at one of the files. */
  isNeedAIAnalysis() {
    return [...this.images, this.audioPath].some((reference) => reference.includes(analysisMark))
  }

  getRecordType(): string[] {
    return [
      'voice_record',
      ...(this.images.length ? ['voice_record_image'] : []),
      ...(this.images.some(isVideo) ? ['voice_record_video'] : []),
      ...(this.isAudio() ? ['voice_record_audio'] : []),
    ]
  }

  getTags() {
    return getTags(this.say)
  }
}
registerType(
  VoiceRecordContext,
  voiceForms.map((form) => `${form}_context`),
)
