import { marketPage } from '#app/base/environment.ts'
import { showToast } from '#app/kit/feedback/snackbar.ts'
import { openLink } from '#app/platform/links.ts'

/** Leads to the app's page in the phone's market. */
export function openMarket() {
  if (marketPage) openLink(marketPage)
  else showToast('应用商店的页面还没有设置')
}
