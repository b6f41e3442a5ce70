export { FormViewController } from './form-view-controller.ts'
export { openRecordForm } from './open-record-form.ts'
