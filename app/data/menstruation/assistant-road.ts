import type { EnumOf } from '#app/base/enums.ts'
import type { DbMenstruation } from './db-menstruation.ts'

/** What the assistant is asked for again. */
export const RetryRequestType = { updateAndRetry: 'updateAndRetry', none: 'none' } as const
export type RetryRequestType = EnumOf<typeof RetryRequestType>

/** How records reach the assistant. Only the page has a way. */
interface AssistantRoad {
  isOpen(): boolean
  retry(record: DbMenstruation, action: RetryRequestType): Promise<unknown>
  cancel(record: DbMenstruation): void
}

let road: AssistantRoad = {
  isOpen: () => false,
  retry: async () => {},
  cancel() {},
}

export const assistantRoad = () => road

/** The record service lays it. */
export function setAssistantRoad(laid: AssistantRoad) {
  road = laid
}
