/*
 * Fills the community with sample posts, likes and comments by strangers and the mother, speaking
 * to the server as their phones would. It first looks for the strangers among the existing posts
 * and stops if one is found. Otherwise it logs them in, keeps one open socket per speaker, and
 * sends the posts one after another, as likes and comments need the id that the server gives a
 * post. The sockets are closed at the end.
 */
import { Chance } from './chance.ts'
import { at } from './days.ts'
import { logIn, type Member, type ReadCode } from './family.ts'
import { Files } from './files.ts'
import { type SampleComment, type SamplePost, samplePosts, type Speaker, type Stranger, strangers, type Words } from './texts/posts.ts'

type Socket = Awaited<ReturnType<Member['client']['connect']>>
type People = Record<Speaker, { person: Member; socket: Socket }>

interface Teller {
  people: People
  /** What they say, with their pictures on the server. */
  write(words: Words): Promise<object>
}

const aboutMother = { city: '杭州', gender: 1, introduction: '团团的妈妈，爱跑步，也爱赖床' }

/** Posts of people whom the family doesn't know; once they are there, it adds none. */
export async function tellStrangers(address: string, readCode: ReadCode, mother: Member) {
  // Must come before the logins and posts below; a single stranger found counts as a finished
  // earlier run.
  if (await areThere(mother)) return
  // The logins start together here and are awaited further down, when the table of people is put
  // together.
  const entered = Object.entries(strangers).map(async ([key, person]) => [key, await enter(address, readCode, person)])
  const mothersSocket = await mother.client.connect()
  await introduce(mothersSocket, aboutMother)
  const people: People = { ...Object.fromEntries(await Promise.all(entered)), mother: { person: mother, socket: mothersSocket } }
  const files = new Files(address, new Chance(1))
  const write = async ({ by, say, pictures = [] }: Words) => {
    const { person } = people[by]
    const images = pictures.map((scene) => files.photo(person, person.home, at(0, 600), scene, 'post'))
    // The pictures are uploaded before the words are returned, so a post or comment is sent after
    // its images.
    await files.upload()
    return { say, images, audio_path: '', tags: [], text_is_need_ai_analysis: true }
  }
  const teller: Teller = { people, write }
  for (const post of samplePosts) await addPost(teller, post)
  for (const { socket } of Object.values(people)) socket.close()
}

async function areThere({ client }: Member) {
  const socket = await client.connect()
  const names = new Set<string>(Object.values(strangers).map(({ name }) => name))
  // Pages through the posts: each round asks with the id of the last post received, starting from
  // 0. An empty page means that the end was reached without finding a stranger.
  for (let last_id = 0; ;) {
    const { data } = await socket.ask('ReqPost', { service: 'getWishingTree', op: 'pull_down', last_id })
    const isFound = data.users.some(({ user_name }: { user_name: string }) => names.has(user_name))
    if (isFound || !data.posts.length) {
      socket.close()
      return isFound
    }
    last_id = data.posts.at(-1).id
  }
}

async function enter(address: string, readCode: ReadCode, stranger: (typeof strangers)[Stranger]) {
  const person = await logIn(address, readCode, stranger)
  const socket = await person.client.connect()
  await introduce(socket, stranger)
  // Sent one at a time, in the order of the list.
  for (const dress_up_id of stranger.wears) await socket.send('ReqApplyDressUp', { dress_up_category: '', dress_up_id, custom_value: '' })
  return { person, socket }
}

const introduce = (socket: Socket, { city, gender, introduction }: typeof aboutMother) =>
  socket.send('ReqGuidChangeUserProfile', { attribute: JSON.stringify({ city, gender, introduction }) })

async function create(socket: Socket, request: string, sent: object) {
  const { response, data } = await socket.ask(request, sent)
  // Callers read the new id from the answer, so any other kind of response stops the run instead
  // of leaving later requests without an id.
  if (response !== 'RespListModel') throw new Error(`The server refused ${request}: ${data.error}`)
  return data.data
}

async function addPost({ people, write }: Teller, { lovedBy = [], comments = [], channel = 1, ...words }: SamplePost) {
  // Channel, likes and comments are taken out of the sample; what remains are the words that write
  // turns into content.
  const sent = { channel_id: channel, content: await write(words), is_edit: false }
  const { post } = await create(people[words.by].socket, 'ReqNewPostParams', sent)
  for (const by of lovedBy) await love(people[by].socket, post.id)
  for (const comment of comments) await addComment({ people, write }, post.id, comment)
}

const love = (socket: Socket, post_id: number) =>
  socket.send('PostLikeCollectionRequest', { is_love: true, operation: 'is_love', post_id, operation_type: 'post' })

/** Each reply answers the one before. */
async function addComment({ people, write }: Teller, post_id: number, { replies = [], ...words }: SampleComment) {
  // Zeros mark a comment that answers nobody.
  let [parent_id, reply_user_id] = [0, 0]
  for (const said of [words, ...replies]) {
    const sent = { post_id, content: await write(said), parent_id, reply_user_id }
    const { Comment: comment } = await create(people[said.by].socket, 'PostCommentRequest', sent)
    // Set once, by the first comment, so that all replies hang below it, while reply_user_id moves
    // on. If the first comment gets id 7, the second reply still has parent 7 but names the author
    // of the first reply.
    parent_id ||= comment.id
    reply_user_id = comment.user_id
  }
}
