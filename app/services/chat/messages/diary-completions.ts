import { toBoolean, toMap, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { readDocument, type Operation } from '#app/data/document/document.ts'
import type { StorageMode } from '#app/data/record/storage-mode.ts'

export interface Wish {
  /** A diary travels as the JSON of its operations, a record as plain text. */
  type: 'diary' | 'voice_record'
  text: string
  /** The paragraph with the cursor. */
  currentText?: string
  changeRequirement?: string
  isFullOptimize?: boolean
  optimizeTextPrompt?: string
}

/** Has the assistant rework what the user has written. */
export class RequestDiaryCompletions {
  static readonly typeName = 'RequestDiaryCompletions'
  private readonly wish: Wish
  private readonly storageMode: StorageMode

  /** What is private isn't shown to a service on another machine. */
  constructor(wish: Wish, storageMode: StorageMode) {
    this.wish = wish
    this.storageMode = storageMode
  }

  toJson(): JsonMap {
    const { type, text, currentText = '', changeRequirement = '', isFullOptimize = true, optimizeTextPrompt } = this.wish
    return {
      type,
      text,
      current_text: currentText,
      change_requirement: changeRequirement,
      is_full_optimize: isFullOptimize,
      optimize_text_prompt: optimizeTextPrompt ?? null,
      storage_mode: this.storageMode,
    }
  }
}

/** A piece of the answer; the last one holds the whole. */
export class ResponseDiaryCompletions {
  static readonly typeName = 'ResponseDiaryCompletions'
  text = ''
  isEnd = false
  isJsonFormat = false

  static fromJson({ text, is_end, is_json_format }: JsonMap) {
    return Object.assign(new ResponseDiaryCompletions(), {
      text: toText(text) ?? '',
      isEnd: toBoolean(is_end) ?? false,
      isJsonFormat: toBoolean(is_json_format) ?? false,
    })
  }

  /** The reworked lines of a rich text; nothing when the answer is none. */
  toOperations(): Operation[] | undefined {
    if (!this.isJsonFormat) return undefined
    try {
      return withLineEnd(readDocument(this.text))
    } catch {
      return undefined
    }
  }

  /** Nothing when the answer is no suggestion that could be taken. */
  toOptimizeDoc(): OptimizeDoc | undefined {
    const json = toMap(this.text)
    return json && OptimizeDoc.fromJson(json)
  }
}

function withLineEnd(operations: Operation[]) {
  const last = operations.at(-1)?.insert
  if (last === undefined) return undefined
  return typeof last === 'string' && last.endsWith('\n') ? operations : [...operations, { insert: '\n' }]
}

export class OptimizeDoc {
  optimizeText = ''

  static fromJson({ optimize_text }: JsonMap) {
    return Object.assign(new OptimizeDoc(), { optimizeText: toText(optimize_text) ?? '' })
  }
}

for (const type of [RequestDiaryCompletions, ResponseDiaryCompletions]) registerType(type)
