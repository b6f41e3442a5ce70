export { androidDownloadLatestVersion, downloadLatestVersion } from './latest-version.ts'
export { openMarket } from './open-market.ts'
