import type { BaseController } from '#app/kit/controller.ts'
import { RecordAudioPlayer } from '#app/services/records/record-audio-player.ts'

/** All views of a recording on one page share its player, which ends with the page. */
export function playerOf(page: BaseController, audioPath: string) {
  const key = `player ${audioPath}`
  const known = page.extras.get(key) as RecordAudioPlayer | undefined
  if (known) return known
  const player = page.own(new RecordAudioPlayer(audioPath))
  page.extras.set(key, player)
  return player
}
