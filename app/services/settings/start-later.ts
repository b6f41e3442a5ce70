import { lifecycle } from '#app/platform/lifecycle.ts'
import { permissions } from '#app/platform/permissions.ts'

/** While the user was away he may have changed what the app is allowed. */
export function start() {
  lifecycle.onChange((state) => state === 'resumed' && permissions.status('location'))
  return permissions.status('location')
}
