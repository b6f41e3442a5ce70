import type { NamedType } from '#app/base/types.ts'
import { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'

/** Fails with what the user can be told: why the server refuses, or `failure` where nothing came. */
export async function askServer<Type extends NamedType>(request: object, expects: Type, failure: string) {
  const reply = await WebSocketController.businessInstance.sendAsync(request, expects).catch(explain)
  if (!reply) throw new Error(failure)
  return reply
}

/** Such as that the post is gone. A link that has failed says nothing that helps. */
function explain(error: unknown) {
  if (error instanceof WebSocketErrorResponse && error.isRefusal) throw new Error(error.error)
}
