import { shallowReactive } from 'vue'
import type { DbTags } from '#app/data/tag/db-tags.ts'

/** Which of a topic's keywords narrow its page down; none means all. */
export class KeywordChoice {
  private picked: readonly string[] = []
  private readonly topicOf: () => DbTags

  constructor(topicOf: () => DbTags) {
    this.topicOf = topicOf
    return shallowReactive(this)
  }

  get all(): readonly string[] {
    return [...new Set(this.topicOf().getTopicKeyword().keywords)]
  }

  /** One that the topic has no more doesn't go on choosing unseen. */
  get chosen() {
    return this.picked.filter((name) => this.all.includes(name))
  }

  toggle(name: string) {
    const { chosen } = this
    this.picked = chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name]
  }

  clear() {
    this.picked = []
  }
}
