/** Under these names the phone keeps the session; the session id and the private key only in protected storage. */
export const storedNames = {
  sessionId: 'get_tindra_session_id',
  privateKey: 'get_tindra_rsa_private_key',
  userId: 'get_tindra_user_id',
  publicKey: 'get_tindra_rsa_public_key',
  uuid: 'get_tindra_rsa_uuid',
  serverPublicKey: 'get_tindra_rsa_server_public_key',
  deviceId: 'device_id',
  theme: 'theme',
  installTime: 'app_install_time',
  notificationPermission: 'notification_permission',
  guide: 'guid_',
  closedAccount: 'closed_account',
} as const
