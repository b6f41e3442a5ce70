export { FormViewController } from './form-view-controller.ts'
export { openRecordForm, preloadRecordForm } from './open-record-form.ts'
