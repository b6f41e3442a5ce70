import { toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'
import { required } from '#app/data/user/required.ts'

/** What the server expects of the days to come; records and attributes may carry it. */
export class AnalysisForecast {
  static readonly typeName = 'AnalysisForecast'
  summary = ''
  detailed = ''

  static fromJson(json: JsonMap) {
    return Object.assign(new AnalysisForecast(), {
      summary: required(json, 'summary', toText),
      detailed: required(json, 'detailed', toText),
    })
  }

  toJson(): JsonMap {
    return { summary: this.summary, detailed: this.detailed }
  }
}
registerType(AnalysisForecast, ['analysis_remark'])
