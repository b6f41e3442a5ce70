export { openRecordServices } from './open-record-services.ts'
