/** What a build may set: VITE_APP_PACKAGE, the hosts as VITE_FIRST_PRODUCTION_API and so on, the WeChat values. */
const settings: Record<string, string | undefined> = { ...import.meta.env }

/** The hosts of each package: edition and stage. Both test builds share those of development. */
const packages: Record<string, string> = {
  'com.tessaly.tindra.tindra_app': 'FIRST_PRODUCTION',
  'com.tessaly.tindra.tindra_app-local': 'FIRST_DEVELOPMENT',
  'com.tessaly.tindra.tindra_app-QAS': 'FIRST_DEVELOPMENT',
  'com.tessaly.duskleaf': 'SECOND_PRODUCTION',
  'com.tessaly.duskleaf-local': 'SECOND_DEVELOPMENT',
  'com.tessaly.duskleaf-QAS': 'SECOND_DEVELOPMENT',
}

export const appPackage = settings.VITE_APP_PACKAGE ?? 'com.tessaly.duskleaf'
export const appName = '叶叶手记'

export interface Environment {
  url: string
  upload_domain: string
  download_domain: string
}

export function getEnvironment(name = appPackage): Environment {
  const hosts = packages[name]
  if (!hosts) throw new Error(`No server is known for the package ${name}`)
  const upload = address(settings[`VITE_${hosts}_UPLOAD`])
  return {
    url: `${address(settings[`VITE_${hosts}_API`])}/api/v1`,
    upload_domain: `${upload}/api/v1`,
    download_domain: `${upload}/upload`,
  }
}

/** Without a host the app talks to the server it came from. */
const address = (host: string | undefined) => (host ? `https://${host}` : globalThis.location?.origin)

export const wechat = {
  appId: settings.VITE_WECHAT_APP_ID ?? '',
}

/** A file that is the same for all. */
export const staticFile = (path: string) => getEnvironment().download_domain.replace(/\/upload$/, `/mstatic/${path}`)

/** The maker's own pages: agreements and help. They learn who is logged in, and so does what lies below this host. */
export const webSite = () => new URL(address(settings.VITE_WEB_SITE))

/** Where others get the app. */
export const downloadPage = () => settings.VITE_DOWNLOAD_PAGE ?? address(undefined)

/** Nothing that begins with this is shown inside the app. */
export const refusedAddress = settings.VITE_REFUSED_ADDRESS

/** Plays behind the log-in of the first edition. */
export const welcomeVideo = settings.VITE_WELCOME_VIDEO

/** What Apple's market adds to the app's own agreements. */
export const appleAgreement =
  settings.VITE_APPLE_AGREEMENT ?? 'https://www.apple.com/legal/internet-services/itunes/dev/stdeula/'

/** The app's page in the phone's market, as "market://details?id=…". */
export const marketPage = settings.VITE_MARKET_PAGE

/** How users reach the maker. */
export const support = { qq: settings.VITE_SUPPORT_QQ, mail: settings.VITE_SUPPORT_MAIL }

/** What the law wants to be told about the maker, one line after the other with "|" between them. */
export const legalNotices = settings.VITE_LEGAL_NOTICES?.split('|') ?? []
