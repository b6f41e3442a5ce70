/*
 * Carries the request for suggested questions and its answer, where built-in Chinese texts stand
 * in for what the answer lacks.
 */
import { toList, toText, type JsonMap } from '#app/base/json.ts'
import { registerType } from '#app/base/types.ts'

/** Asks what the user could ask. */
export class QaTipsRequest {
  static readonly typeName = 'QaTipsRequest'

  toJson(): JsonMap {
    return {}
  }
}

export class QaTipsResponse {
  static readonly typeName = 'QaTipsResponse'
  text = 'Hi～我是你的AI助手叶叶，你可以这样问我：'
  questions = [
    '最近我都在关注些什么话题呢？',
    '这个月的开销主要花在哪里了？',
    '我之前记录的待办事项都完成了吗？',
    '上周我都做了些什么？',
  ]
  keywords = ['运动', '饮食']

  static fromJson({ text, questions, keywords }: JsonMap) {
    const tips = new QaTipsResponse()
    // An empty list counts as missing, so the built-in questions or keywords stay; the text gives
    // way only to null or undefined.
    const orKnown = (list: string[], known: string[]) => (list.length ? list : known)
    return Object.assign(tips, {
      text: toText(text) ?? tips.text,
      questions: orKnown(toList(questions, String), tips.questions),
      keywords: orKnown(toList(keywords, String), tips.keywords),
    })
  }
}

for (const type of [QaTipsRequest, QaTipsResponse]) registerType(type)
