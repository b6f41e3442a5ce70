export { default as AgreementNotice } from './AgreementNotice.vue'
export { showServiceAgreement } from './service-agreement.ts'
export { readAgreement, toUserAgreementView, UserAgreementType } from './user-agreement-page.ts'
export {
  askForMicrophone,
  openPhoneSettings,
  requestPhotoAndLocationPermission,
  requestRecordDialog,
} from './permission-service.ts'
export { showDeleteConfirmDialog } from './delete-confirm.ts'
