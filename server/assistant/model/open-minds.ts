import { Refusal } from '../../refusal.ts'
import type { Mind, Minds } from '../mind.ts'
import { remember } from '../memory.ts'
import { moodAndWords, unheard, withheld, wordLists } from '../word-lists.ts'
import { answerTo } from './prompts/answer.ts'
import { polishing, withoutPreface } from './prompts/polish.ts'
import { impressionOf, readingForm } from './prompts/reading.ts'
import { speechHint } from './prompts/speech.ts'
import { talkOn } from './prompts/talk.ts'
import type { Service } from './service.ts'

/** Thinks and hears with the services that are set; for all else there are the word lists. */
export async function openMinds(settings: NodeJS.ProcessEnv): Promise<Minds> {
  const { MODEL_URL, MODEL_NAME, MODEL_KEY, SPEECH_URL, SPEECH_MODEL, SPEECH_KEY } = settings
  const model = await serviceAt(MODEL_URL, MODEL_NAME, MODEL_KEY)
  // The key of one service is no business of another's.
  const ears = SPEECH_URL
    ? await serviceAt(SPEECH_URL, SPEECH_MODEL, SPEECH_KEY)
    : await serviceAt(SPEECH_MODEL && MODEL_URL, SPEECH_MODEL, SPEECH_KEY || MODEL_KEY)
  const mindWith = (mayUse: (service: Service) => boolean): Mind => ({
    ...wordLists,
    ...(model && (mayUse(model) ? thinking(model) : withheld)),
    ...(ears && (mayUse(ears) ? hearing(ears) : unheard)),
  })
  return { forShared: mindWith(() => true), forPrivate: mindWith(({ isHere }) => isHere) }
}

async function serviceAt(url = '', model = '', key = '') {
  if (!url && !model) return undefined
  const isWhole = model && /^https?:/.test(url) && URL.canParse(url)
  // Whoever sets none doesn't wait for what speaks to it.
  if (isWhole) return new (await import('./service.ts')).Service({ url, model, key })
  throw new Refusal(`There must be a model and its whole address, not "${model}" at "${url}": see the settings in README.md`)
}

const thinking = (service: Service): Omit<Mind, 'hear'> => ({
  /** Nobody knows what a recording without words says. */
  async *answer(author, record, words) {
    if (words[0].trim() || record.photos.length) yield* service.write(author, answerTo(record, words), { kind: 'answer' })
    else yield '收到了，我替你收着。'
  },
  /** Without words, or an answer that can be used, the word lists say how it feels, and what the rules have found stays. */
  async read(author, record, words) {
    const known = moodAndWords(record, words)
    if (!words[0].trim()) return known
    try {
      const pieces = await Array.fromAsync(service.write(author, readingForm(words), readingWanted))
      // Some put it into a frame of Markdown.
      return impressionOf(JSON.parse(/\{[^]*\}/.exec(pieces.join(''))![0]))
    } catch (error) {
      // The failures of the service itself are in the log already.
      if (!(error instanceof Refusal)) author.server.world.log(`what the model read in a record is of no use: ${Object(error).name}`)
      return known
    }
  },
  async *talk(author, said) {
    yield* service.write(author, talkOn(said, await remember(author, said)), { kind: 'talk' })
  },
  /** A long text takes as long as it takes to write it anew. */
  polish(author, draft) {
    const { length } = draft.text
    const wanted = { kind: 'polish', most: 3 * length + 1000, milliseconds: 240_000 + 100 * length }
    return withoutPreface(draft, service.write(author, polishing(draft), wanted))
  },
  invitation: undefined,
})

/** Each sum and value takes some hundred letters. */
const readingWanted = { kind: 'read', most: 50_000 }

const hearing = (service: Service): Pick<Mind, 'hear'> => ({
  hear: (author, wave, milliseconds) => service.transcribe(author, wave, { prompt: speechHint, milliseconds }),
})
