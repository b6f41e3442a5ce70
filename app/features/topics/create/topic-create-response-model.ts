import { toList, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** The server's proposals for the topic that is being made. */
export class TopicCreateResponseModel {
  static readonly typeName = 'TopicCreateResponseModel'
  selectedTags: string[] = []

  static fromJson({ selected_tags }: JsonMap) {
    return Object.assign(new TopicCreateResponseModel(), { selectedTags: toList(selected_tags, String) })
  }
}
registerType(TopicCreateResponseModel)
