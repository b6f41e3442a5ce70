export { confirmDesktop } from './desktop/confirm-desktop.ts'
export type { ChangeProfileType } from './profile/change-profile-controller.ts'
