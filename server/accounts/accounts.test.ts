/*
 * Tests how people get into their accounts and what protects them there: codes by SMS, passwords,
 * scanned codes, names, and the closing of an account. Requests go through `ask` to the core that
 * open-core.ts holds, on behalf of a device with or without a session. Several tests play two
 * sides, an owner and a stranger, and check both that the stranger is refused and that the owner
 * still gets in. `restart` opens the core on a database file where the test needs one that lasts.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { paths } from '#protocol/names.ts'
import type { Asker } from '../core.ts'
import { ask, askOnSocket, core, type Json, logIn, restart, smsCode, tag, upload, wait } from '../testing/open-core.ts'
import * as passwords from './passwords.ts'
import { changeOwnRecord } from './profile.ts'
import { findOrMakeUser } from './users.ts'

const phone = '13800000001'
/**
 * Reads the code at the moment of the call, so it must come after the request that sends one.
 */
const codeOf = () => ({ phone, sms_code: smsCode() })
/**
 * Is wrong whatever was sent: 0000, or 1111 if the code happens to be 0000.
 */
const wrongCodeOf = () => ({ phone, sms_code: codeOf().sms_code === '0000' ? '1111' : '0000' })

test('a code serves once, only who asked for it, and dies of five wrong tries', async () => {
  const [own, other] = [await logIn(phone), { device: core.register('other', 'its key') }]
  // `logIn` has used this code already. The same device may repeat the login with it for a short
  // while, but line by line below it serves neither for a new password nor, a minute later, for a
  // login.
  expect(await ask(own, paths.smsLogin, codeOf()), 'if the answer was lost').toHaveProperty('session_id')
  const newPassword = { ...codeOf(), passwd: 'ab'.repeat(32) }
  await expect(ask(own, paths.changePassword, newPassword)).rejects.toThrow('验证码错误')
  wait(60_000)
  await expect(ask(own, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
  await ask(own, paths.sendSms, { phone })
  // The code is fresh and right; only the device differs from the one that asked for it.
  await expect(ask(other, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
  for (let tries = 0; tries < 5; tries++)
    await expect(ask(own, paths.smsLogin, wrongCodeOf())).rejects.toThrow('验证码错误')
  // Now even the right code is refused, as the five wrong tries have used it up.
  await expect(ask(own, paths.smsLogin, codeOf())).rejects.toThrow('验证码错误')
})

test('whoever guesses locks out others, but no number on its own device, however far the guesses are spread', async () => {
  const own = await logIn(phone)
  const guess = async (index: number) => {
    // Each guess has its own device, network and number, so that only a count over all of them
    // together can stop the guessing.
    const asker = { device: core.register(`guesser ${index}`, 'its key'), address: `10.0.${index}.1` }
    return ask(asker, paths.login, { mobile: `139${10_000_000 + index}`, password: '' }).catch(({ message }) => message)
  }
  const answers = await Promise.all(Array.from({ length: 101 }, (_, index) => guess(index)))
  // The first hundred are told that number or password is wrong, and the one after them that there
  // were too many tries. The answers stand in the order of their index, whichever came first.
  expect(new Set(answers.slice(0, 100))).toEqual(new Set(['手机号或密码错误']))
  expect(answers[100]).toBe('尝试次数过多，请稍后再试')
  await ask(own, paths.sendSms, { phone })
  // The limit is reached by now, yet the owner's device still gets in with a code.
  expect(await ask(own, paths.smsLogin, codeOf())).toHaveProperty('session_id')
})

test('however many codes are guessed, a new phone gets in, but must not mistype', async () => {
  await logIn(phone)
  // A hundred wrong codes from everywhere use up what strangers may try in all. From then on a
  // device that is new to the number has a single try for each code.
  for (let index = 0; index < 100; index++) {
    const guesser = { device: core.register(`guesser ${index}`, 'its key'), address: `10.0.${index}.1` }
    const guess = { phone: `139${10_000_000 + index}`, sms_code: '0000' }
    await expect(ask(guesser, paths.smsLogin, guess)).rejects.toThrow('验证码错误')
  }
  const fresh = { device: core.register('new phone', 'its key') }
  await ask(fresh, paths.sendSms, { phone })
  // Both codes are made before the first is sent, so the second is the right one. It fails because
  // the mistake before it has spent it.
  for (const code of [wrongCodeOf(), codeOf()]) await expect(ask(fresh, paths.smsLogin, code)).rejects.toThrow('验证码错误')
  await ask(fresh, paths.sendSms, { phone })
  // With another code, typed correctly at once, the same device gets in.
  expect(await ask(fresh, paths.smsLogin, codeOf())).toHaveProperty('session_id')
})

test('whoever claims the uuid of a phone neither logs it out nor gets its session', async () => {
  const own = await logIn(phone)
  // Same uuid, other key: this counts as another device, so the session doesn't hold for it, while
  // the owner's pair of device and session stays valid.
  const thief = core.register(own.device.uuid, 'another key')
  expect(core.findUser({ device: thief, sessionId: own.sessionId })).toBeUndefined()
  expect(core.findUser(own)).toMatchObject({ user_id: own.userId })
})

test('a password set with a code logs in, and ends the sessions before it', async () => {
  const { device, sessionId } = await logIn('13800000001')
  await ask({ device }, paths.sendSms, { phone: '13800000001' })
  const [passwd, sms_code] = ['ab'.repeat(32), smsCode()]
  await ask({ device }, paths.changePassword, { phone: '13800000001', passwd, sms_code })
  // Even the device that set the password loses its earlier session, and must log in again.
  expect(core.findUser({ device, sessionId })).toBeUndefined()
  // Has the same form as the right password, 64 hex digits, so that it is refused for its value
  // and not for its shape.
  const wrong = { mobile: '13800000001', password: 'cd'.repeat(32) }
  await expect(ask({ device }, paths.login, wrong)).rejects.toThrow('手机号或密码错误')
  expect(await ask({ device }, paths.login, { ...wrong, password: passwd })).toMatchObject({
    app_user_info: { user_id: 1 },
  })
})

test('a new password throws out whoever logs in with the old one meanwhile, by a desktop’s code, or is idle', async () => {
  const own = await logIn(phone)
  const change = async (password: string) => {
    await ask(own, paths.sendSms, { phone })
    return ask(own, paths.changePassword, { ...codeOf(), passwd: password })
  }
  const [old, fresh] = ['ab'.repeat(32), 'cd'.repeat(32)]
  // The thief knows this password, and gets three footholds with it: a session with an open
  // connection, a desktop let in by a scanned code, and a login that is still under way when the
  // password changes.
  await change(old)
  const thief = { device: core.register('thief', 'its key') }
  const byPassword = () => ask(thief, paths.login, { mobile: phone, password: old })
  const asker = { ...thief, sessionId: (await byPassword()).session_id }
  const close = vi.fn()
  const idle = core.connect(asker, { send() {}, close })
  const code = { qr_code: 'qr_login-1' }
  const desktop = { device: core.register('desktop', 'its key') }
  // Not awaited yet: the request stays open until the phone has scanned the code, with an empty
  // `confirm`, and then agreed with 'ok'.
  const shown = ask(desktop, paths.qrLogin, code)
  for (const confirm of ['', 'ok']) await ask(asker, paths.qrLoginMobile, { ...code, confirm })
  await shown

  const isPassword = vi.spyOn(passwords, 'isPassword')
  // Changes the password in the middle of the thief's login, then reports the old one as right.
  // The login has passed its check by then, and must be refused all the same.
  isPassword.mockImplementationOnce(async () => !!(await change(fresh)))
  await expect(byPassword()).rejects.toThrow('手机号或密码错误')
  // The desktop comes back for its session too late: status 2 without a session, where a login
  // that succeeds gives 3.
  expect(await ask(desktop, paths.qrLogin, code)).toEqual({ qr_login: { status: 2 } })
  // The connection has sent nothing since, so the server itself must have closed it, and only
  // once.
  expect([idle.isLive(), close.mock.calls.length]).toEqual([false, 1])
})

test('names and cities of strangers aren’t to be had by their numbers, those of relatives and of who posts are', async () => {
  const [one, relative, author] = [await logIn(phone), await logIn('13800000002'), await logIn('13800000003')]
  const { id, invite_code } = one.calendar
  await ask(relative, paths.calendarJoin, { invite_code: `${id}-${invite_code}` })
  await askOnSocket(author, 'ReqNewPostParams', { channel_id: 1, content: { say: '晚霞' } })
  const strangers: number[] = []
  // Made directly, as 101 strangers are one more than may be looked up.
  for (let index = 0; index < 101; index++) strangers.push(findOrMakeUser(core.server, `wechat:${index}`))
  const seen = async (ids: number[]) => (await ask(one, paths.users, { userids: ids.join() })).map((user: Json) => user.user_id)
  // The last stranger is left out, which uses up the allowance.
  expect(await seen(strangers)).toEqual(strangers.slice(0, 100))
  const known = [one, relative, author].map(({ userId }) => userId)
  // Afterwards no stranger is shown, not even those seen before, but oneself, the relative and the
  // author of a post still are.
  expect(await seen([...known, ...strangers])).toEqual(known)
})

test('a name can be seen, and doesn’t turn round what others say beside it', async () => {
  const own = await logIn(phone)
  // A zero-width space alone shows nothing, so the name is refused. The mark in the next name,
  // which turns the direction of writing, is only taken out and the rest kept.
  await expect(ask(own, paths.changeProfile, { user_name: '\u200b' })).rejects.toThrow('昵称')
  expect(await ask(own, paths.changeProfile, { user_name: '\u202e王小美' })).toHaveProperty('user_name', '王小美')
  // The braille blank looks empty too. In a changed record it doesn't raise an error: the name
  // becomes empty, and the gender beside it is still saved.
  const change = { schema: 'DbUser', data: '{"user_name":"\u2800"}', change_field_names: ['user_name'], attribute: { gender: 1 } }
  const changed = changeOwnRecord({ server: core.server, userId: own.userId }, change)
  expect(changed, 'and doesn’t hold up what else is changed').toMatchObject({ user_name: '', attribute: '{"gender":1}' })
})

test('nobody reads what a closed account wrote in the files of the database', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'core-'))
  restart(join(folder, 'server.db'))
  const one = await logIn(phone, 'tablet')
  // Twenty records from 200 to 1682 characters long, so that the text lies in the file in pieces
  // of many sizes.
  for (let uuid = 10; uuid < 30; uuid++)
    await upload(one, 'DbMenstruation', { ...tag(uuid, '', one.calendar), content: '秘密'.repeat(uuid ** 2) })
  // Searches the raw bytes of whatever files lie in the folder, not just the rows that a query
  // would find.
  const traces = () =>
    readdirSync(folder).filter((name) => ['秘密', phone].some((text) => readFileSync(join(folder, name)).includes(text)))
  // Proves that the search finds the text while it is there; otherwise the empty result below
  // would mean nothing.
  expect(traces()).not.toEqual([])
  await ask(one, paths.deleteAccount, { user_id: String(one.userId) })
  // The cleaning may go on after the request is answered, so the test looks again until nothing is
  // left.
  await vi.waitFor(() => expect(traces()).toEqual([]))
  rmSync(folder, { recursive: true })
})

test('what a closed account leaves goes all the same when the server is stopped meanwhile', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'core-'))
  const file = join(folder, 'server.db')
  restart(file)
  const { calendar, ...one } = await logIn(phone)
  const many = JSON.stringify(Array(5000).fill(0))
  // The keys 0 to 4999 of the array become the uuids 1 to 5000: many rows in one statement,
  // without as many uploads.
  core.server.database.sql.run`INSERT INTO rows (kind, uuid, calendar_id, owner_id, updated_at, edited_at, content)
    SELECT 'DbMenstruation', key + 1, ${calendar.id}, 0, '', '', '{}' FROM json_each(${many})`
  await ask(one, paths.deleteAccount, { user_id: String(one.userId) })
  // Follows the answer at once, so that the rows may still be there. The core that opens the file
  // next has to finish the work, and the query below asks that one.
  restart(file)
  await vi.waitFor(() => expect(core.server.database.sql.all`SELECT id FROM rows`).toEqual([]))
  rmSync(folder, { recursive: true })
})

test('another device logs in by a scanned code, once, and only if the phone that scanned it says so', async () => {
  const [phone, thief] = [await logIn('13800000001'), await logIn('13800000002')]
  const desktop = { device: core.register('desktop', 'its key', '{"model":"书房电脑"}') }
  const code = { qr_code: 'qr_login-123' }
  const answer = (asker: Asker, confirm: string) => ask(asker, paths.qrLoginMobile, { ...code, confirm })
  const expired = '二维码已过期'
  // No desktop has shown this code yet, so there is nothing to scan.
  await expect(answer(phone, '')).rejects.toThrow(expired)
  const first = ask(desktop, paths.qrLogin, code)
  // The desktop's request runs alongside and isn't awaited before the phone has agreed. Without
  // this pause the phone could answer before the code is known.
  await vi.waitFor(() => expect(core.server.loginCodes.size).toBe(1))
  // Agreeing needs a scan first, even by a phone that is logged in.
  await expect(answer(phone, 'ok')).rejects.toThrow(expired)
  for (const _ of ['first', 'again']) expect(await answer(phone, '')).toMatchObject({ device: { name: '书房电脑' } })
  // The code belongs to the first phone that scanned it: another can neither scan, agree nor
  // cancel.
  for (const confirm of ['', 'ok', 'cancel']) await expect(answer(thief, confirm)).rejects.toThrow(expired)
  expect(await answer(phone, 'ok')).toEqual({})
  // Once agreed, the phone can't scan again or take it back.
  for (const confirm of ['', 'cancel']) await expect(answer(phone, confirm)).rejects.toThrow(expired)
  const scanned = await first
  expect(scanned).toMatchObject({ qr_login: { status: 1 }, app_user_info: { user_id: phone.userId } })
  expect(scanned.app_user_info).not.toHaveProperty('free_points')
  // The second request with the same code fetches the session, status 3 after 1. After that the
  // code is spent, for the phone as well.
  const { qr_login, session_id: sessionId } = await ask(desktop, paths.qrLogin, code)
  expect(qr_login).toMatchObject({ status: 3, default_calendar: { calendar: { id: phone.calendar.id } } })
  expect(core.findUser({ ...desktop, sessionId })).toMatchObject({ user_id: phone.userId })
  await expect(answer(phone, 'ok')).rejects.toThrow(expired)
})
