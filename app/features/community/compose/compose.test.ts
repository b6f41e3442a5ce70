/*
 * Drives the controllers for posts and comments with their real drafts, pictures and stores,
 * against a picker, an upload and a socket that are replaced. A test names the photos to choose,
 * lists in refused those whose upload fails, and sets answer to what the server replies. What went
 * out is then read from uploads and sent, in order. These lists are emptied before each test, but
 * lastId counts on, so no two stored rows share an id. Closing a page and opening it again stands
 * for the end and restart of the app.
 */
import { readFile } from 'node:fs/promises'
import exif from 'exifreader'
import { beforeEach, expect, test, vi } from 'vitest'
import type { JsonMap } from '#app/base/json.ts'
import { setLoginUserId } from '#app/base/login.ts'
import { DbAppsCalendar } from '#app/data/calendar/db-apps-calendar.ts'
import { PostModel } from '#app/data/community/post-model.ts'
import { Postcomments } from '#app/data/community/postcomments.ts'
import type { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { readLocalFile } from '#app/data/file/local-copy.ts'
import { make, type RouteEntry } from '#app/kit/controller.ts'
import { RespListModel } from '#app/kit/lists/paged/resp-list-model.ts'
import { WebSocketController } from '#app/link/socket/web-socket-controller.ts'
import { photoLibrary, type PhotoAsset } from '#app/platform/photo-library.ts'
import { filesOfAssets } from '#app/services/photos/files-of-assets.ts'
import { draftNamed } from '#app/store/db-drafts.ts'
import { openLocalStore } from '#app/store/local-store.ts'
import { openMirrors } from '#app/store/mirror.ts'
import { PostDetailController } from '../post/post-detail-controller.ts'
import { CommentController } from './comment-controller.ts'
import { NewPostController } from './new-post-controller.ts'

/**
 * vi.mock is lifted above the imports, and this has to exist as early as the mock that reads it.
 */
const chosen = vi.hoisted(() => ({ names: [] as string[] }))
const assetNamed = (id: string) => ({ id, title: `${id}.jpg`, type: 1, subtype: 0, duration: 0, createDateSecond: 1_700_000_000 })
vi.mock('#app/features/photo-picker/index.ts', () => ({ pickTessalyAssets: async () => chosen.names.map(assetNamed) }))
// Runs the work at once and ignores the options, so onDismiss is never called and no sending is
// left halfway.
vi.mock('#app/kit/feedback/progress.ts', () => ({ atWork: (work: () => unknown) => work() }))

/** In the order in which they went up. */
const uploads: string[] = []
/**
 * Tests assign a new list, and the mock looks the variable up at each upload, so a change takes
 * effect from the next try on.
 */
let refused: string[] = []
vi.mock('#app/link/files/upload-now.ts', () => ({
  async uploadNow({ photoId = '' }: DbFileInfo) {
    // Noted before the refusal is looked at: failed tries appear in uploads, too.
    uploads.push(photoId)
    return !refused.includes(photoId)
  },
}))

const sent: JsonMap[] = []
let answer: (request: JsonMap) => JsonMap | undefined
// Only requests with content are posts or comments to be stored. Others get an empty list and are
// not recorded, so the indexes in sent count tries at storing. An undefined from answer is passed
// on as it is and makes the storing fail.
vi.spyOn(WebSocketController.businessInstance, 'sendAsync').mockImplementation(async (request) => {
  const json = (request as { toJson(): JsonMap }).toJson()
  if (!('content' in json)) return RespListModel.fromJson({ has_more: false }) as never
  sent.push(json)
  const data = answer(json)
  return data && (RespListModel.fromJson({ has_more: false, data }) as never)
})

const close = vi.fn()
const routeEntry = { name: 'page', props: {}, close } as unknown as RouteEntry

let lastId = 0
/**
 * Plays the server that stores everything: the row comes back under a new id, its content as a
 * JSON string. It stands under both keys because posts are read from post and comments from
 * Comment.
 */
function store({ content, ...more }: JsonMap) {
  const row = { ...more, id: ++lastId, user_id: 5, content: JSON.stringify(content) }
  return { post: row, Comment: row }
}

beforeEach(async () => {
  vi.stubGlobal('location', new URL('http://here'))
  setLoginUserId(5)
  await openLocalStore()
  await openMirrors()
  // The bytes of a photo are its id, so photos with different names also differ in content.
  vi.spyOn(photoLibrary, 'original').mockImplementation(async (id) => new File([id], `${id}.jpg`))
  close.mockClear()
  // Emptied in place, since the mocks go on writing to the same arrays.
  for (const list of [sent, uploads, refused]) list.length = 0
  answer = store
})

/**
 * The promise never settles, so whatever waits for ready doesn't run, and the tests choose the
 * pictures themselves.
 */
const openPost = (argv?: PostModel) => make(NewPostController, { arguments: { argv }, routeEntry, ready: new Promise(() => {}) })

async function choose({ pictures }: NewPostController | CommentController, ...names: string[]) {
  chosen.names = names
  await pictures.choose()
}

const namesOf = ({ pictures }: NewPostController) => pictures.all.map(({ file }) => file!.photoId)

test('a post goes once, with its pictures in their order, when the server has every one of them', async () => {
  refused = ['c']
  const page = openPost()
  await choose(page, 'a', 'b', 'c', 'd')
  // Not awaited: sending has to wait for a choice that is still under way. The b is there already
  // and is skipped, so only e is added.
  void choose(page, 'b', 'e')
  page.field.text = '晚霞'
  expect(await page.send()).toBe(false)
  expect(sent).toEqual([])
  // The five go up as they were added. Sending then tries c once more, as it had failed, and stops
  // there, because it is refused again.
  expect(uploads).toEqual(['a', 'b', 'c', 'd', 'e', 'c'])

  // From a, b, c, d, e the move makes b, c, a, d, e; taking away the first leaves c, a, d, e.
  page.pictures.move(0, 2)
  await page.removePicture(page.pictures.all[0]!)
  refused = []
  expect(namesOf(page)).toEqual(['c', 'a', 'd', 'e'])
  const images = page.pictures.addresses
  // The second call finds isSending set and answers false, so one request goes out.
  await Promise.all([page.send(), page.send()])
  expect(sent).toEqual([{ channel_id: 1, is_edit: false, content: expect.objectContaining({ say: '晚霞', images }) }])
  expect(close).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: lastId }))
  page.close()
  expect(openPost().field.text).toBe('')
})

test('pictures for everybody go up whatever becomes of the records of the calendar', async () => {
  const page = openPost()
  await choose(page, 'a')
  expect(page.pictures.all[0]!.file).toMatchObject({ storageMode: 'cloud', calendarId: 0, calendarUuid: 0, sourceType: 'post' })
})

// The calendar's file is marked isSync. Were the post to take that one, it would count as stored
// and nothing would go up, so a file with another uniqueNumber is needed.
test('a photo that the family has already goes up anew, without its place', async () => {
  const photo = await readFile('app/platform/testing/beach.jpg')
  vi.mocked(photoLibrary.original).mockImplementation(async (id) => new File([photo], `${id}.jpg`))
  const [known] = await Array.fromAsync(filesOfAssets([assetNamed('a') as PhotoAsset], new DbAppsCalendar(), 'record'))
  await Object.assign(known!, { isSync: true }).save({ isSync: false })
  const page = openPost()
  await choose(page, 'a')
  const { file } = page.pictures.all[0]!
  expect(file!.uniqueNumber).not.toBe(known!.uniqueNumber)
  const { gps } = exif.load(await (await readLocalFile(file!))!.arrayBuffer(), { expanded: true })
  expect(gps).toBeUndefined()
})

test('what could not be sent is there again when the app was ended, and its pictures go on', async () => {
  const page = openPost()
  answer = () => undefined
  refused = ['a']
  await choose(page, 'a')
  page.field.text = '晚霞'
  expect(await page.send()).toBe(false)
  page.close()
  refused = []
  answer = store
  const next = openPost()
  expect(next.written).toEqual({ text: '晚霞', images: page.pictures.addresses })
  expect(await next.send()).toBe(true)
  // Once when it was chosen, once more when sending failed, and once when the next page brought it
  // back. The last sending finds it stored and adds none.
  expect(uploads).toEqual(['a', 'a', 'a'])
})

test('a picture that the server has dropped with a deleted post goes up again with the next one', async () => {
  const page = openPost()
  await choose(page, 'a')
  page.field.text = '重新写一遍'
  const { file } = page.pictures.all[0]!
  // Marks the picture as dropped by the server after its first upload. It must be revived and go
  // up a second time, or the new post would point to a picture that is gone.
  await Object.assign(file!, { isSync: true, isDelete: true }).save({ isSync: false })
  page.close()
  const next = openPost()
  expect(await next.send()).toBe(true)
  expect([uploads, file!.isDelete]).toEqual([['a', 'a'], false])
})

test('an edited post shows the change when the server has stored it', async () => {
  const images = ['https://family.example/upload/post/MjAyNA==/5-7.jpg', 'https://family.example/upload/post/MjAyNA==/5-8.jpg']
  const post = PostModel.fromJson({ id: ++lastId, user_id: 5, content: JSON.stringify({ say: '早', images }) })
  const page = openPost(post)
  page.field.text = '早上好'
  page.pictures.move(1, 0)
  answer = () => undefined
  await page.send()
  // The edit lives in the page and its draft until the server has answered; the shown post keeps
  // its words and the order of its pictures.
  expect([post.getContent(), post.images]).toEqual(['早', images])
  page.close()
  const next = openPost(post)
  await vi.waitFor(() => expect(next.written).toMatchObject({ text: '早上好', images: images.toReversed() }))
  answer = ({ content }) => ({ post: { id: post.id, content: JSON.stringify(content) } })
  await next.send()
  // For an edit channel_id holds the id of the post, while a new post is sent with 1.
  expect(sent.at(-1)).toMatchObject({ channel_id: post.id, is_edit: true })
  expect([post.getContent(), post.images]).toEqual(['早上好', images.toReversed()])
})

test('what another phone has saved comes in beside a half-finished edit, and is never replaced by it', async () => {
  const [id, pictures] = [++lastId, ['6', '7', '8'].map((name) => `https://family.example/upload/post/MjAyNA==/5-${name}.jpg`)]
  const version = (minute: number, say: string, ...images: string[]) =>
    ({ id, user_id: 5, updated_at: `2024-03-05 08:0${minute}:00`, content: JSON.stringify({ say, images }) })
  const post = PostModel.fromJson(version(1, '去公园了。', pictures[0]!))
  const page = openPost(post)
  page.field.text = '去公园了。风很大。'
  page.close()
  // Reaches the same post by its id. The draft counts from 08:01, so 08:02 is newer: 早上 and the
  // second picture come from there, 风很大。 from the draft.
  PostModel.fromJson(version(2, '早上去公园了。', pictures[0]!, pictures[1]!))
  const next = openPost(post)
  // The joining code is imported on demand, so the joined words appear a little after the page.
  await vi.waitFor(() => expect(next.written).toMatchObject({ text: '早上去公园了。风很大。', images: pictures.slice(0, 2) }))

  // While the request is out a third version arrives, and the request itself fails. It was sent
  // with 08:02, the version that was joined last.
  answer = () => void PostModel.fromJson(version(3, '早上去公园了。真开心', pictures[2]!))
  expect(await next.send()).toBe(false)
  expect(sent.at(-1)).toMatchObject({ updated_at: '2024-03-05 08:02:00.000000' })
  // The first two pictures were known and are missing from the third version, so they count as
  // taken away; the third picture is new and comes in.
  expect(next.written).toMatchObject({ text: expect.stringMatching(/^早上去公园了。.*真开心/), images: [pictures[2]] })
})

test('a reply goes to whom it was written for; the next comment is for the post, and a failure keeps every word', async () => {
  const post = PostModel.fromJson({ id: ++lastId, user_id: 6 })
  const detail = make(PostDetailController, { arguments: { argv: { post } } })
  const composer = detail.findController(CommentController, CommentController, () => new CommentController(detail))
  // Comment 72 belongs to 71, so the reply goes under parent 71, but to user 9, who wrote 72.
  detail.selectReply(Postcomments.fromJson({ id: 72, parent_id: 71, user_id: 9, post_id: post.id }))
  detail.textEditingController.text = '谢谢'
  await choose(composer, 'a')
  const images = composer.pictures.addresses
  answer = () => undefined
  expect(await composer.send()).toBe(false)
  expect([composer.written, detail.replyCommentId]).toEqual([expect.objectContaining({ text: '谢谢', images }), 71])

  answer = store
  expect(await composer.send()).toBe(true)
  // The first entry is the try that failed; this one carries the same words, pictures and
  // receiver.
  expect(sent[1]).toEqual({ post_id: post.id, parent_id: 71, reply_user_id: 9, content: expect.objectContaining({ say: '谢谢', images }) })
  expect([composer.written, post.replyNumber]).toEqual([{ text: '', images: [] }, 1])
  detail.textEditingController.text = '大家好'
  await composer.send()
  // The stored reply has cleared its target, hence the zeros.
  expect(sent[2]).toMatchObject({ parent_id: 0, reply_user_id: 0 })
  detail.close()
})

test('a reply that was left half-finished is still a reply to the same comment', () => {
  const post = PostModel.fromJson({ id: ++lastId, user_id: 6 })
  const open = (answered?: Postcomments) => {
    const detail = make(PostDetailController, { arguments: { argv: { post } } })
    // Has to come before the composer is made, which brings back the draft at its start and leaves
    // a reply that is already chosen alone.
    if (answered) detail.selectReply(answered)
    detail.findController(CommentController, CommentController, () => new CommentController(detail))
    return detail
  }
  const first = open(Postcomments.fromJson({ id: 82, parent_id: 81, user_id: 9, post_id: post.id }))
  first.textEditingController.text = '谢谢'
  first.close()
  const next = open()
  expect([next.textEditingController.text, next.replyCommentId, next.replyComment?.userId]).toEqual(['谢谢', 81, 9])
  next.close()
  // The draft answers 82, but the user has picked 83 first, and that stays. Having no parent, 83
  // is itself the one replied to.
  expect(open(Postcomments.fromJson({ id: 83, user_id: 8, post_id: post.id })).replyCommentId).toBe(83)
})

test('a comment that is stored after its page was left is not there to be sent again', async () => {
  const post = PostModel.fromJson({ id: ++lastId, user_id: 6 })
  const detail = make(PostDetailController, { arguments: { argv: { post } } })
  const composer = detail.findController(CommentController, CommentController, () => new CommentController(detail))
  const draft = () => draftNamed(`comment ${post.id}`).value
  detail.textEditingController.text = '谢谢'
  // Without a draft that is known to be written, an empty one at the end would prove nothing.
  await vi.waitFor(() => expect(draft()).toContain('谢谢'))
  // Not awaited, so that the page closes before the answer comes.
  const sending = composer.send()
  detail.close()
  expect([await sending, draft()]).toEqual([true, ''])
})
