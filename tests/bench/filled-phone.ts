import { logIn, passGuide } from '#tests/journeys/entrance.ts'
import { sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'
import { startSystem } from '#tests/support/system.ts'

/**
 * A phone of a user who has logged in and has what the script writes. The sources stand at the app's own address for a
 * while, and so write into its database.
 */
export async function openFilledPhone(script: string) {
  const system = await startSystem()
  const farEnd = { port: system.port }
  const phone = await openPhone(farEnd)
  await passGuide(phone)
  await logIn(phone, system, '13800000001')

  async function switchTo({ port }: { port: number }) {
    await phone.goOffline()
    farEnd.port = port
    await phone.goOnline()
    await phone.open()
  }

  await switchTo(sources)
  await phone.page.evaluate(script)
  await switchTo(system)
  await phone.keepApp()
  return phone
}
