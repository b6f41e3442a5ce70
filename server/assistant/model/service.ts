import OpenAI from 'openai'
import type { Stream } from 'openai/streaming'
import type { ChatCompletionChunk, ChatCompletionCreateParams, ChatCompletionMessageParam } from 'openai/resources'
import { atOnce } from '../../http/at-once.ts'
import { answerBytes, answerCharacters, questionsAtOnce } from '../../limits.ts'
import { Refusal } from '../../refusal.ts'
import type { Author } from '../../server.ts'
import type { World } from '../../world.ts'
import { withoutThoughts } from './thoughts.ts'

interface Access {
  url: string
  key: string
  model: string
}

export interface Question {
  messages: ChatCompletionMessageParam[]
  response_format?: ChatCompletionCreateParams['response_format']
}

interface Wanted {
  /** Each kind of question waits for its own alone: what somebody asks doesn't wait behind his records. */
  kind: string
  /** Letters. */
  most?: number
  milliseconds?: number
}

/** Milliseconds for which it may be silent, and until it has said all: phones wait five minutes. */
const [longestSilence, longestAnswer] = [60_000, 240_000]

/** A service with the usual interface, and one of its models. Whatever it sends passes `receive`, and its words `write`. */
export class Service {
  readonly isHere: boolean
  private readonly client: OpenAI
  private readonly model: string
  /** Each user has his own: so nobody waits for another. */
  private readonly turns = new Map<string, ReturnType<typeof atOnce>>()
  /** Some can't be held to a form. They are asked without it: the words say what is wanted, too. */
  private refusesForms = false

  constructor({ url, key, model }: Access) {
    this.client = new OpenAI({
      ...{ baseURL: url, apiKey: key || 'none', timeout: longestSilence, maxRetries: 1 },
      // What is meant for this address goes to no other.
      fetchOptions: { redirect: 'error' },
      // What the package would take from the environment may be meant for another service; its log would quote diaries.
      ...{ organization: null, project: null, adminAPIKey: null, logLevel: 'off' },
    })
    this.model = model
    const { hostname } = new URL(url)
    this.isHere = ['localhost', '127.0.0.1', '[::1]'].includes(hostname)
    // Nor does it pass a proxy that Node.js may have been told to take.
    if (this.isHere) process.env.no_proxy = [process.env.no_proxy ?? process.env.NO_PROXY, hostname].filter(Boolean).join()
  }

  /** Gives the answer as it comes. It may break off in the middle. */
  async *write(author: Author, question: Question, { kind, most = answerCharacters, milliseconds = longestAnswer }: Wanted) {
    const end = await this.begin(author, kind)
    let length = 0
    try {
      const answer = await this.ask(author, question, AbortSignal.timeout(milliseconds))
      for await (const text of withoutThoughts(wordsOf(untilSilence(answer, author.server.world)))) {
        if (length + text.length > most) throw new RangeError('too long')
        length += text.length
        yield text
      }
      if (!length) throw new RangeError('no answer')
    } catch (error) {
      throw toRefusal(error, author)
    } finally {
      end()
    }
  }

  private async ask(author: Author, { messages, response_format }: Question, signal: AbortSignal) {
    const asked = { model: this.model, messages, stream: true } as const
    const { completions } = this.receive(author).chat
    if (!response_format || this.refusesForms) return completions.create(asked, { signal })
    try {
      return await completions.create({ ...asked, response_format }, { signal })
    } catch (error) {
      if (![400, 422].includes(Object(error).status)) throw error
      const answer = await completions.create(asked, { signal })
      this.refusesForms = true
      return answer
    }
  }

  /** What is said in a sound file. */
  async transcribe(author: Author, wave: Uint8Array<ArrayBuffer>, { prompt, milliseconds }: { prompt: string; milliseconds: number }) {
    // What is being said now doesn't wait behind what was said before.
    const end = await this.begin(author, `hear within ${milliseconds}`)
    try {
      const file = new File([wave], 'voice.wav', { type: 'audio/wav' })
      const asked = { model: this.model, file, prompt, language: 'zh' }
      const options = { signal: AbortSignal.timeout(milliseconds), timeout: milliseconds }
      const { text } = await this.receive(author).audio.transcriptions.create(asked, options)
      // In silence some hear the example.
      return prompt.includes(text.trim()) ? '' : text.trim().slice(0, answerCharacters)
    } catch (error) {
      throw toRefusal(error, author)
    } finally {
      end()
    }
  }

  /** Takes what comes in pieces, each in a turn of the user's: some send at full speed, and never end. */
  private receive({ server, userId }: Author) {
    let left = answerBytes
    const inTurn = () =>
      new TransformStream<Uint8Array, Uint8Array>({
        async transform(piece, answer) {
          if ((left -= piece.length) < 0) throw new RangeError('too long')
          await server.turns.take(userId)
          answer.enqueue(piece)
        },
      })
    return this.client.withOptions({
      async fetch(url, options) {
        const response = await fetch(url, options)
        return new Response(response.body?.pipeThrough(inTurn()), response)
      },
    })
  }

  /** Waits for the user's turn, and gives what ends it. */
  private begin({ server, userId }: Author, kind: string) {
    server.tries.count('questionsToModel', { one: userId })
    const inTurn = this.turns.getOrInsertComputed(`${kind} ${userId}`, () => atOnce(questionsAtOnce))
    return new Promise<() => void>((begin) => void inTurn(() => new Promise<void>(begin)))
  }
}

/** Some take a question, and then never say a word more. */
async function* untilSilence(answer: Stream<ChatCompletionChunk>, world: World) {
  const listen = () => world.after(longestSilence, () => answer.controller.abort())
  let cancel = listen()
  try {
    for await (const piece of answer) {
      cancel()
      yield piece
      cancel = listen()
    }
  } finally {
    cancel()
  }
}

async function* wordsOf(answer: AsyncIterable<ChatCompletionChunk>) {
  let ending: string | null | undefined
  for await (const { choices: [choice] } of answer) {
    const { content } = choice?.delta ?? {}
    if (typeof content === 'string') yield content
    ending = choice?.finish_reason ?? ending
  }
  if (ending !== 'stop') throw new RangeError('broken off')
}

/** Messages of errors may quote the key, or a diary. */
function toRefusal(error: unknown, { server }: Author) {
  const { constructor, status, cause } = Object(error)
  server.world.log(`the model's service failed: ${constructor.name} ${status ?? cause?.cause?.code ?? ''}`.trim())
  return new Refusal('智能服务没有回应，请稍后再试')
}
