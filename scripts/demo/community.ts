import { Chance } from './chance.ts'
import { at } from './days.ts'
import { logIn, type Member, type ReadCode } from './family.ts'
import { Files } from './files.ts'
import { type SampleComment, samplePosts, type Stranger, strangers } from './texts/posts.ts'

type Socket = Awaited<ReturnType<Member['client']['connect']>>
type People = Record<Stranger, Awaited<ReturnType<typeof enter>>>

/** Posts of people whom the family doesn't know. Once there are any, it adds none. */
export async function tellStrangers(address: string, readCode: ReadCode, reader: Member) {
  const socket = await reader.client.connect()
  const { data: known } = await socket.ask('ReqPost', { service: 'getWishingTree' })
  socket.close()
  if (known.posts.length) return
  const entered = Object.entries(strangers).map(async ([key, person]) => [key, await enter(address, readCode, person)])
  const people: People = Object.fromEntries(await Promise.all(entered))
  const files = new Files(address, new Chance(1))
  const posts = samplePosts.map(({ by, say, pictures, ...rest }) => {
    const images = pictures.map((scene) => files.photo(people[by].person, people[by].person.home, at(0, 600), scene, 'post'))
    return { ...rest, author: people[by], content: bodyOf(say, images) }
  })
  await files.upload()
  for (const { author, content, lovedBy = [], comments = [] } of posts) {
    const { post } = await create(author.socket, 'ReqNewPostParams', { channel_id: 1, content, is_edit: false })
    for (const by of lovedBy) await love(people[by].socket, post.id)
    for (const comment of comments) await addComment(people, post.id, comment)
  }
  for (const { socket } of Object.values(people)) socket.close()
}

async function enter(address: string, readCode: ReadCode, stranger: (typeof strangers)[Stranger]) {
  const person = await logIn(address, readCode, stranger)
  const socket = await person.client.connect()
  const { city, gender, introduction, wears } = stranger
  await socket.send('ReqGuidChangeUserProfile', { attribute: JSON.stringify({ city, gender, introduction }) })
  for (const dress_up_id of wears) await socket.send('ReqApplyDressUp', { dress_up_category: '', dress_up_id, custom_value: '' })
  return { person, socket }
}

const bodyOf = (say: string, images: string[] = []) => ({ say, images, audio_path: '', tags: [], text_is_need_ai_analysis: true })

async function create(socket: Socket, request: string, sent: object) {
  const { response, data } = await socket.ask(request, sent)
  if (response !== 'RespListModel') throw new Error(`The server refused ${request}: ${data.error}`)
  return data.data
}

const love = (socket: Socket, post_id: number) =>
  socket.send('PostLikeCollectionRequest', { is_love: true, operation: 'is_love', post_id, operation_type: 'post' })

async function addComment(people: People, post_id: number, { by, say, replies = [] }: SampleComment) {
  const top = { post_id, content: bodyOf(say), parent_id: 0, reply_user_id: 0 }
  const { Comment: comment } = await create(people[by].socket, 'PostCommentRequest', top)
  let answered = comment.user_id
  for (const { by, say } of replies) {
    const reply = { post_id, content: bodyOf(say), parent_id: comment.id, reply_user_id: answered }
    const { Comment: { user_id } } = await create(people[by].socket, 'PostCommentRequest', reply)
    answered = user_id
  }
}
