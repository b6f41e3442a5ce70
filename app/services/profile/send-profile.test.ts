/*
 * Follows one user's profile through two stretches. First he changes it without network while
 * another client changes his picture at the server; after a restart and a new login both changes
 * must survive and be joined. Then he picks a picture that is not uploaded yet, and the server may
 * learn of it only after the upload, while his other change goes ahead.
 */
import { expect, test, vi } from 'vitest'
import { toMap } from '#app/base/json.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { DbUserAttribute } from '#app/data/user/db-user.ts'
import { serverContact } from '#app/link/http/server-contact.ts'
import { UserSession } from '#app/link/session/user-session.ts'
import { listenerSyncData } from '#app/link/socket/sync-data.ts'
import { receiveServerEvent } from '#app/link/sync/pushes.ts'
import { receiveUpdateTableResponse } from '#app/link/sync/table-updates.ts'
import { logIn } from '#app/link/testing/log-in.ts'
import { runWithServer } from '#app/link/testing/run-with-server.ts'
import { connectivity } from '#app/platform/connectivity.ts'
import { paths } from '#protocol/names.ts'
import { followProfile, sendProfile } from './send-profile.ts'

const phone = '13800000001'
const session = UserSession.instance

test('what a user says of himself without network is joined with what his other phone says; his picture is told once it is there', async () => {
  const server = await runWithServer()
  listenerSyncData({ receiveServerEvent, receiveUpdateTableResponse })
  followProfile()
  await logIn(server, phone)
  const other = (await server.phone(phone)).client
  const atServer = async () => toMap(await other.bootstrap())!

  connectivity.set(false)
  const user = session.userInfo!
  user.userName = '小满的妈妈'
  user.setAttr(DbUserAttribute.gender, 1)
  await user.save()
  // Without a connection this sends nothing, so the name and gender stay behind as unsynced
  // changes.
  await sendProfile()
  // Changes another field at the server meanwhile, so that neither side has the whole profile.
  await other.call(paths.changeProfile, { avatar: 'http://here/upload/avatar/x/1-2.jpg' })

  // Empties the session in memory; load then has to bring the user back from what was stored, as
  // after a restart.
  session.set({ userId: 0, sessionId: undefined, userInfo: undefined, boostrupComplated: false })
  await session.load()
  await serverContact.request()
  expect(session.userInfo).toMatchObject({ userName: '小满的妈妈' })
  await session.logout()
  await logIn(server, phone)
  expect(session.userInfo).toMatchObject({ userName: '小满的妈妈' })
  // The server must not know the name yet, or the joining below would prove nothing.
  expect(await atServer()).toMatchObject({ user_name: null })

  connectivity.set(true)
  // No call to sendProfile is needed here: followProfile runs it when the socket's status changes.
  await vi.waitFor(() => expect(session.userInfo!.isSync).toBe(true))
  const avatar = 'http://here/upload/avatar/x/1-2.jpg'
  expect(session.userInfo).toMatchObject({ userName: '小满的妈妈', avatar })
  expect(await atServer()).toMatchObject({ user_name: '小满的妈妈', avatar, attribute: '{"gender":1}' })

  const picture = new DbFileInfo(DbFileInfoSourceType.cover, { fileExt: 'jpg' })
  const changed = session.userInfo!
  changed.avatar = picture.getNetworkUri()
  changed.userName = ''
  await changed.save({ besides: [picture] })
  await sendProfile()
  // The emptied name goes out alone, and the server keeps the old picture because the new file is
  // still waiting.
  await vi.waitFor(async () => expect(await atServer()).toMatchObject({ user_name: '', avatar }))
  // Marks the file as uploaded; saving it wakes the watch on files, which sends the profile again,
  // now with the picture.
  picture.isSync = true
  await picture.save({ isSync: false })
  await vi.waitFor(async () => expect(await atServer()).toMatchObject({ avatar: changed.avatar }))
  await server.close()
})
