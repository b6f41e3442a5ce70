import { parseJson, writeJson } from '#app/base/json.ts'
import { addUserId } from '#app/base/login.ts'
import { debugLog } from '#app/base/log.ts'
import { files } from '#app/platform/files.ts'
import { draftNamed } from '#app/store/db-drafts.ts'

/** The names of the shots that lie here until they are published or thrown away: they are nowhere else. */
const draftOfShots = () => draftNamed('camera shots')

const names = () => parseJson(draftOfShots().value || '[]') as string[]

const pathOf = (name: string) => `Nimbra/Unsent/${addUserId(name)}.jpg`

export async function keepShot(shot: File) {
  await files.write(pathOf(shot.name), shot)
  await draftOfShots().keep(writeJson([...names(), shot.name]))
}

/** Those that the app's end cut off. */
export async function leftShots(): Promise<File[]> {
  const shots = await Promise.all(
    names().map(async (name) => {
      const shot = await files.read(pathOf(name))
      return shot?.size ? [new File([shot], name, { type: 'image/jpeg' })] : []
    }),
  )
  return shots.flat()
}

/** All, unless some are named. One that stays by mistake is there when the camera is opened again. */
export async function dropShots(dropped: readonly (string | undefined)[] = names()) {
  const gone = names().filter((name) => dropped.includes(name))
  const kept = names().filter((name) => !dropped.includes(name))
  try {
    await draftOfShots().keep(kept.length ? writeJson(kept) : '')
    for (const name of gone) await files.remove(pathOf(name))
  } catch (error) {
    debugLog('Shots are still kept', { error, tag: 'camera' })
  }
}
