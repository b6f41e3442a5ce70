/*
 * Maps the paths of the HTTP interface to the functions that answer them, and notes for each under
 * which conditions it runs. The handlers live in the folders of their subjects and share one
 * shape: they take a Call, which carries the server, the user, the device and the parameters, and
 * return the answer. Nothing is decided here; the table only tells whoever dispatches a request
 * whether a session is needed and who commits. A handler for a path that ends in "/" finds the
 * last part of the actual path in the call's detail.
 */
import { paths } from '#protocol/names.ts'
import { deleteAccount } from './accounts/deletion.ts'
import { scanLoginCode, showLoginCode } from './accounts/desktop-login.ts'
import { changePassword, passwordLogin, smsLogin, wechatLogin } from './accounts/login.ts'
import { changeProfile, changePushId, getUsers } from './accounts/profile.ts'
import { sendSmsCode } from './accounts/sms-codes.ts'
import { getPersona } from './assistant/persona.ts'
import { ask, fillIn, getMessages, getPrompts, getSessions } from './assistant/prompt-library.ts'
import { questionGuide } from './assistant/prompts.ts'
import { createCalendar, getCalendar, joinCalendar } from './calendars/requests.ts'
import { getFixedTags } from './catalogue/fixed-tags.ts'
import { getRecordTypes } from './catalogue/record-types.ts'
import { getResources } from './catalogue/resources.ts'
import { getChannels } from './community/channels.ts'
import { getSubChannels } from './community/sub-channels.ts'
import { downloadFileInfos, uploadFileInfo } from './files/requests.ts'
import type { Call } from './server.ts'
import { download } from './sync/download.ts'
import { getTag } from './sync/get-tag.ts'
import { findLost } from './sync/lost.ts'
import { upload } from './sync/upload.ts'
import { waitForRows } from './sync/wait.ts'

/**
 * One entry of the table. Both flags are either true or left out, so an entry with neither is the
 * strict case: it needs a session, and its changes are kept or dropped together. The two are
 * independent of each other: smsLogin has both, wechatLogin is only open, upload is only long, and
 * scanLoginCode has neither. An open handler can't rely on a user, as userId is 0 while nobody is
 * logged in. A long one must save its own changes, since no transaction surrounds it.
 */
export interface Request {
  answer(call: Call): unknown
  /** Answered without a session. */
  isOpen?: true
  /**
   * Takes its time, or notes what was refused: it commits by itself. All others are one transaction. What waits for something
   * is named in `patient` of http/signed-call.ts, too, or the user's other calls wait with it.
   */
  isLong?: true
}

/** A path that ends in "/" stands for all that go on from there. */
export const requests: Record<string, Request> = {
  [paths.sendSms]: { answer: sendSmsCode, isOpen: true },
  [paths.smsLogin]: { answer: smsLogin, isOpen: true, isLong: true },
  [paths.login]: { answer: passwordLogin, isOpen: true, isLong: true },
  [paths.wechatLogin]: { answer: wechatLogin, isOpen: true },
  [paths.changePassword]: { answer: changePassword, isOpen: true, isLong: true },
  [paths.qrLogin]: { answer: showLoginCode, isOpen: true, isLong: true },
  [paths.qrLoginMobile]: { answer: scanLoginCode },
  [paths.changeProfile]: { answer: changeProfile },
  [paths.deleteAccount]: { answer: deleteAccount },
  [paths.updateDeviceId]: { answer: changePushId, isOpen: true },
  [paths.users]: { answer: getUsers },

  [paths.calendarGet]: { answer: getCalendar, isLong: true },
  [paths.calendarJoin]: { answer: joinCalendar, isLong: true },
  [paths.calendarCreate]: { answer: createCalendar },
  [paths.calendarTag]: { answer: getTag },

  [paths.appsList]: { answer: getRecordTypes },
  [paths.allCategories]: { answer: getFixedTags },
  [paths.staticResources]: { answer: getResources },
  [paths.botProfile]: { answer: getPersona },

  [paths.sync]: { answer: upload, isLong: true },
  [paths.syncIncremental]: { answer: download },
  [paths.syncLost]: { answer: findLost },
  [paths.syncPhoto]: { answer: downloadFileInfos },
  [paths.uploadFileInfo]: { answer: uploadFileInfo },
  [paths.wait]: { answer: waitForRows, isLong: true },

  [paths.channels]: { answer: getChannels },
  [paths.subChannels]: { answer: getSubChannels },

  [paths.chatPrompts]: { answer: getPrompts },
  [paths.chatQuestionGuide]: { answer: () => questionGuide },
  [paths.chatSessions]: { answer: getSessions },
  [paths.chatLogs]: { answer: getMessages },
  [paths.chatCreateSession]: { answer: ask, isLong: true },
  [paths.chatPromptsForm]: { answer: fillIn },
}
