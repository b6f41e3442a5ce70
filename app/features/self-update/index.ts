export { androidDownloadLatestVersion } from './latest-version.ts'
