import { parseJson, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import type { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { draftNamed, type DbDraft } from '#app/store/db-drafts.ts'
import { PostLikeCollectionRequest } from './post-like-collection-request.ts'

type Deeds = Record<string, Partial<PostLikeCollectionRequest>>

const deedsOfUser = () => draftNamed('community deeds')
const read = ({ value }: DbDraft) => parseJson(value || '{}') as Deeds

/**
 * Tells the server what the user did with a post or a comment. It says nothing to that: what may not have reached it
 * is kept, also beyond the app's end, and told again. Told twice, it counts once.
 */
export async function tellDeed(deed: Partial<PostLikeCollectionRequest>) {
  const [draft, text] = [deedsOfUser(), writeJson(deed)]
  const key = `${deed.operationType} ${deed.postId} ${deed.operation}`
  const isLatest = () => writeJson(read(draft)[key]) === text
  if (!isLatest()) void keep(draft, { ...read(draft), [key]: deed })
  if (!(await hasArrived(PostLikeCollectionRequest.of(deed))) || !isLatest()) return
  const { [key]: _, ...others } = read(draft)
  await keep(draft, others)
}

/** Without room on the phone the deed is told all the same. */
const keep = (draft: DbDraft, deeds: Deeds) =>
  draft
    .keep(Object.keys(deeds).length ? writeJson(deeds) : '')
    .catch((error) => debugLog('A deed is not kept', { error, tag: 'community' }))

/** A refusal comes from the server, too. */
const hasArrived = (request: PostLikeCollectionRequest) =>
  WebSocketController.businessInstance.sendAsync(request, PostLikeCollectionRequest).then(
    () => true,
    (error: WebSocketErrorResponse) => error.isRefusal,
  )

export const tellLeftDeeds = () => Promise.all(Object.values(read(deedsOfUser())).map(tellDeed))
