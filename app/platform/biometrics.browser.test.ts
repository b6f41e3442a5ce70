/*
 * Runs the biometrics module in a browser page against a virtual authenticator, which is set up
 * before the module loads. The same question is asked again after each change to the
 * authenticator, so the steps build on one another and their order matters.
 */
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Biometrics = typeof import('./biometrics.ts')

const verified = { hasUserVerification: true, isUserVerified: true }

test('the device recognises its user, and nobody else', async () => {
  const { page } = await openPhone(sources)
  const session = await page.context().newCDPSession(page)
  await session.send('WebAuthn.enable')
  const options = { protocol: 'ctap2', transport: 'internal', ...verified } as const
  const { authenticatorId } = await session.send('WebAuthn.addVirtualAuthenticator', { options })
  const module = await loadModule<Biometrics>(page, '/app/platform/biometrics.ts')
  const recognise = () => module.evaluate(({ biometrics }) => biometrics.authenticate({ reason: '请验证' }))

  expect(await module.evaluate(({ biometrics }) => biometrics.enrolled())).toEqual(['strong'])
  // Nothing has been learnt yet, so there is no stored credential to ask for.
  expect(await recognise()).toBe(false)
  expect(await module.evaluate(({ biometrics }) => biometrics.learn({ reason: '请验证' }))).toBe(true)
  expect(await recognise()).toBe(true)
  await session.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: false })
  expect(await recognise()).toBe(false)
  // Verification works again before the key is removed, so the last false comes from the missing
  // key alone.
  await session.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified: true })
  await session.send('WebAuthn.clearCredentials', { authenticatorId })
  expect(await recognise()).toBe(false)
})
