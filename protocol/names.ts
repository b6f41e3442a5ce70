/** One table's batch, in uploads, downloads and data packages. */
export interface SyncBatch {
  table: string
  upload_files: unknown
  data: Record<string, unknown>[] | null
  error: string | null
  last_id: number | null
  total_number: number | null
}

export const bases = { api: '/api/v1', download: '/upload' } as const

/** A path that ends in "/" goes on with a name or an id. */
export const paths = {
  boostrap: '/boostrap',
  socket: '/ws',

  login: '/login',
  smsLogin: '/sms_login',
  sendSms: '/send_mobile_sms',
  changePassword: '/change_passwd',
  wechatLogin: '/wechat/login/',
  qrLogin: '/qrlogin',
  qrLoginMobile: '/qrlogin_mobile',
  changeProfile: '/changeprofile',
  deleteAccount: '/delete_account',
  updateDeviceId: '/update/device/id',
  headFace: '/headface',
  userAgreement: '/user_agreement/agreement',

  calendarGet: '/calendar/get',
  calendarJoin: '/calender/join',
  calendarCreate: '/calendar/create',
  calendarTag: '/calendar/sync/gettags',
  appsList: '/apps/list',
  allCategories: '/download/allcategorys',
  staticResources: '/getstaticresources/',
  botProfile: '/bot_profile',
  users: '/localstorage',

  channels: '/home',
  subChannels: '/channel/',

  chatPrompts: '/chat/prompts',
  chatQuestionGuide: '/chat/question_guide',
  chatSessions: '/chat/my_chat_sessions',
  chatLogs: '/chat/chat_session_logs',
  chatCreateSession: '/chat/create_chat_session',
  chatPromptsForm: '/chat/prompts_form',

  sync: '/sync',
  syncIncremental: '/sync_incremental',
  syncLost: '/sync_lost',
  syncPhoto: '/sync_photo',
  wait: '/wait',
  uploadFileInfo: '/uploadFileInfo',
  uploadChunk: '/uploadChunk/',
} as const

/** Node lists the headers of a request in lower case. */
export const headers = {
  contentEncoding: 'content-encoding',
  context: 'context-tindra',
  platform: 'X-App-Platform',
  timezone: 'X-App-Timezone',
  timezoneName: 'X-App-Timezone-Name',
  timezoneOffset: 'X-App-Timezone-Offset',
  package: 'X-App-Package',
  version: 'X-App-Version',
  continueIncrement: 'continue-increment-last-time',
  uploadPosition: 'upload-position',
  event: 'tindra-event',
} as const

/** What the header `context` says. */
export const contexts = { request: 'tindra-request', boostrap: 'tindra-boostraprequest' } as const

export const fields = {
  deviceId: 'device_id',
  sessionId: 'session_id',
  sign: 'sign',
  data: 'data',
  pushId: 'jpush_id',
  userPublicKey: 'user_public_key',
  disableRsa: 'disable_rsa',
  file: 'file',
} as const

/** What is said, written or photographed; "" comes from the earliest days. */
export const noteForms = ['', 'voice_record', 'voice_record_audio', 'voice_record_image', 'voice_record_video']

export const limits = {
  /** Files above this size travel in slices of this size. */
  slice: 1024 * 1024,
  uploadRows: 50,
  /** Posts or comments; a shorter page is the last one. */
  communityRows: 10,
} as const
