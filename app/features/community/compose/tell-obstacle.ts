import { showToast } from '#app/kit/feedback/snackbar.ts'

/** Says why nothing is sent. */
export function tellObstacle(message: string) {
  showToast(message)
  return false
}
