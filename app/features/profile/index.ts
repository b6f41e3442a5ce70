export { openCropEditor } from './crop/open-crop-editor.ts'
export { UploadConfig } from './crop/upload-config.ts'
