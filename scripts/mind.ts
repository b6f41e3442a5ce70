/*
 * Tries out the configured services by hand: one made-up record is answered, then read for notes,
 * and a second of silence is heard, each result going to the terminal.
 */
import { bytesASecond, waveHeader } from '#protocol/wave.ts'
import { openMinds } from '#server/assistant/model/open-minds.ts'
import { Core } from '#server/core.ts'

/** Shows what 叶叶 makes of a sentence, and of a second of silence, with the services that are set. */
const minds = await openMinds(process.env).catch(({ message }: Error) => {
  console.error(message)
  process.exit(1)
})
/**
 * The database lives in memory, so a run leaves no records behind.
 */
const core = new Core({ database: ':memory:', minds })
const author = { server: core.server, userId: 1 }
const mind = core.server.minds.forShared
const say = '早上咖啡38元一杯，买了两杯，心情真好'
const record = { say, tags: [], photos: [], wantsAnswer: true }

try {
  console.log(`She answers "${say}":`)
  for await (const piece of mind.answer(author, record, [say, '2024-03-05'])) process.stdout.write(piece)
  const { numbers, ...impression } = await mind.read(author, record, [say, '2024-03-05'])
  console.log('\n\nShe notes:', impression, numbers ?? 'no numbers, as no model has kept to the form')
  // The header announces as many bytes as follow it, all of them zero.
  const silence = Buffer.concat([waveHeader(bytesASecond), new Uint8Array(bytesASecond)])
  console.log('\nShe hears:', (await mind.hear?.(author, silence, 60_000)) ?? 'nothing, as no SPEECH_MODEL is set')
} catch (error) {
  console.error((error as Error).message)
  // Sets the code instead of leaving at once, so that the core is still closed below.
  process.exitCode = 1
}
core.close()
