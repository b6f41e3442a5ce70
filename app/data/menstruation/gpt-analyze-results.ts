/*
 * Holds an analysis as an observed object and carries it to and from JSON. Both ways of making
 * one, by values and from JSON, go through `of`, which fills a new instance. Reading and writing
 * must agree on the keys, of which two begin in lower case.
 */
import { toBoolean, toInteger, toList, toText, type JsonMap } from '#app/base/json.ts'
import { parseTime, type WallTime } from '#app/base/time.ts'
import { registerType } from '#app/base/types.ts'
import { observe } from '#app/store/row.ts'

/** What the assistant makes of a record. While it writes, its words arrive here piece by piece. */
export class GptAnalyzeResults {
  static readonly typeName = 'GptAnalyzeResults'
  context = ''
  moodIndex?: string
  mood: string[] = []
  keywords: string[] = []
  classification: string[] = []
  dataRecord: unknown[] = []
  error?: string
  isProgress = false
  /** When the running analysis was asked for. */
  startedAt?: WallTime

  constructor() {
    // `new` gives what `observe` returns, so `of` assigns its values through that object.
    return observe(this)
  }

  static of(values: Partial<GptAnalyzeResults>) {
    return Object.assign(new GptAnalyzeResults(), values)
  }

  static fromJson(json: JsonMap) {
    return GptAnalyzeResults.of({
      context: toText(json.Context) ?? '',
      moodIndex: toText(json.MoodIndex) ?? '',
      mood: toList(json.Mood, String),
      keywords: toList(json.Keywords, String),
      classification: toList(json.Classification, String),
      dataRecord: toList(json.DataRecord),
      error: toText(json.Error),
      isProgress: toBoolean(json.isProgress) ?? false,
      startedAt: parseTime(json.startedAt),
    })
  }

  /**
   * The start time is written only while the analysis runs, so a finished one loses it when
   * stored.
   */
  toJson(): JsonMap {
    return {
      Context: this.context,
      MoodIndex: this.moodIndex ?? null,
      Mood: this.mood,
      Keywords: this.keywords,
      Classification: this.classification,
      DataRecord: this.dataRecord,
      Error: this.error ?? null,
      isProgress: this.isProgress,
      ...(this.isProgress && this.startedAt && { startedAt: this.startedAt }),
    }
  }

  /** The mood as a number; it comes as "7" or "7/10". */
  getMoodIndex() {
    // "7/10" splits into "7" and "10", and only the first part is read.
    const [index] = (this.moodIndex ?? '').split('/')
    return toInteger(index)
  }
}
registerType(GptAnalyzeResults)
