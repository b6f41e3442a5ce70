import type { ServerResponse } from 'node:http'
import type { Server } from '../server.ts'

export const packagePath = '/mstatic/dusk_leaf.apk'

/** The words "提示更新" make phones ask their user at once. */
export function announceUpdate({ newVersion }: Server, origin: string) {
  if (!newVersion) return {}
  return {
    new_version_tips: '发现新版本',
    new_version_content: `提示更新叶叶手记 ${newVersion}`,
    new_version_number: newVersion,
    android_apk_url: origin + packagePath,
  }
}

/** Stands for the app's next version: only its length counts. */
const smallPackage = Buffer.alloc(300_000, 'update')

export function sendPackage(res: ServerResponse) {
  res.writeHead(200, {
    'Content-Type': 'application/vnd.android.package-archive',
    'Content-Length': smallPackage.length,
  })
  res.end(smallPackage)
}
