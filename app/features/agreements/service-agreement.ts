import { showOverlayDialog } from '#app/kit/overlay/dialog.ts'
import ServiceAgreementDialog from './ServiceAgreementDialog.vue'

/** The blur alone already takes the page away. */
const maskColor = 'color-mix(in srgb, var(--mask) 50%, transparent)'

/** Asks for the user's consent; anything but a clear yes is a no. */
export async function showServiceAgreement() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  return (await showOverlayDialog(ServiceAgreementDialog, { isFill: true, isBlur: true, maskColor })) === true
}
