export { showServiceAgreement } from './service-agreement.ts'
export { readAgreement, toUserAgreementView, UserAgreementType } from './user-agreement-page.ts'
export { requestRecordDialog, requestSpeechToTextDialog } from './permission-service.ts'
export { showDeleteConfirmDialog } from './delete-confirm.ts'
