import { parseJson, writeJson } from '#app/base/json.ts'
import { debugLog } from '#app/base/log.ts'
import { now } from '#app/base/time.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { Postcomments } from '#app/data/community/postcomments.ts'
import { settleReaction } from '#app/data/community/reactions.ts'
import type { WebSocketErrorResponse } from '#app/link/socket/messages/web-socket-error-response.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { draftNamed, type DbDraft } from '#app/store/db-drafts.ts'
import { ReqPost, RespPostList } from '../feed/post-requests.ts'
import { OperationType, PostLikeCollectionRequest, PostOperationType, reactions } from './post-like-collection-request.ts'

/** Hearts for a user, as many as were given without a pause. */
interface Handful {
  userId: number
  hearts: number
  /** By it the server knows them when they are told again. */
  uuid: number
}

/** What the user did with a post or a comment, or for somebody. */
type Deed = Partial<PostLikeCollectionRequest> | Handful

const isHandful = (deed: Deed): deed is Handful => 'hearts' in deed

const keyOf = (deed: Deed) =>
  isHandful(deed) ? `hearts ${deed.uuid}` : `${deed.operationType} ${deed.postId} ${deed.operation}`

const deedsOfUser = () => draftNamed('community deeds')
const read = ({ value }: DbDraft) => parseJson(value || '{}') as Record<string, Deed>

/** Each as it was told last: what the server says to an earlier telling ends none. */
const lastTold = new Map<string, Deed>()

/**
 * Tells the server what the user did. Until it answers the deed is kept, also beyond the app's end, and told again: a
 * line may have died long before the phone notices. Told twice, it counts once.
 */
export async function tellDeed(deed: Deed) {
  const [draft, key] = [deedsOfUser(), keyOf(deed)]
  lastTold.set(key, deed)
  void keep(draft, { ...read(draft), [key]: deed })
  if (!(await isAnswered(deed)) || lastTold.get(key) !== deed) return
  lastTold.delete(key)
  settle(deed)
  const { [key]: _, ...others } = read(draft)
  await keep(draft, others)
}

/** Without room on the phone the deed is told all the same. */
const keep = (draft: DbDraft, deeds: Record<string, Deed>) =>
  draft
    .keep(Object.keys(deeds).length ? writeJson(deeds) : '')
    .catch((error) => debugLog('A deed is not kept', { error, tag: 'community' }))

/** A refusal is an answer, too. */
const isAnswered = (deed: Deed) =>
  send(deed).then(
    (answer) => answer !== undefined,
    ({ isRefusal, isFault }: WebSocketErrorResponse) => isRefusal && !isFault,
  )

function send(deed: Deed): Promise<object | undefined> {
  const socket = WebSocketController.businessInstance
  if (!isHandful(deed)) return socket.sendAsync(PostLikeCollectionRequest.of(deed), PostLikeCollectionRequest)
  const { userId: channelId, hearts: lastId, uuid } = deed
  return socket.sendAsync(new ReqPost('homepage_like', { channelId, lastId, uuid }), RespPostList)
}

/** From now on the server's word counts. An app that was started again may show what stood before the deed. */
function settle(deed: Deed) {
  if (isHandful(deed)) return
  const { operationType, operation, postId = 0, state } = deed
  const target = (operationType === OperationType.comment ? Postcomments : PostModel).shownWithId(postId)
  const reaction = operation && reactions[operation]
  if (target && operation === PostOperationType.delete) target.deleted ??= now()
  if (target && reaction && state !== undefined) settleReaction(target, reaction, state)
}

export const tellLeftDeeds = () => Promise.all(Object.values(read(deedsOfUser())).map(tellDeed))

const isDeletion = (deed: Deed) => !isHandful(deed) && deed.operation === PostOperationType.delete

const leftDeletions = () => Object.values(read(deedsOfUser())).filter(isDeletion)

export async function tellLeftDeletions() {
  await Promise.all(leftDeletions().map(tellDeed))
  return !leftDeletions().length
}
