import type { JsonMap } from '#app/base/json.ts'
import { BaseThreadStaticMethod } from '#app/base/task.ts'
import { isMainThread, runOnMain } from '#app/base/thread.ts'
import { registerType } from '#app/base/types.ts'
import { UserSession } from './user-session.ts'

export interface News {
  /** The server gave the user of the one session another. */
  renewed?: { from: string; to: string }
  /** With this key nothing from the server can be read any more. */
  staleKey?: string
}

/** What a worker learned of the session from a reply. */
class SessionNews extends BaseThreadStaticMethod {
  static override readonly typeName = 'SessionNews'
  news: News

  constructor(news: News = {}) {
    super()
    this.news = news
  }

  override toJson(): JsonMap {
    return { ...super.toJson(), news: this.news }
  }

  override read(json: JsonMap) {
    super.read(json)
    this.news = json.news as News
  }

  override run() {
    return learn(this.news)
  }
}
registerType(SessionNews)

/** Holds in this thread at once, and on the page too. */
export async function tellSession(news: News) {
  await learn(news)
  if (!isMainThread()) runOnMain(new SessionNews(news))
}

async function learn({ renewed, staleKey }: News) {
  const session = UserSession.instance
  if (renewed) await session.renewSession(renewed.from, renewed.to)
  if (staleKey) await session.clearServerPublicKey(staleKey)
}
