import { permissions } from '#app/platform/permissions.ts'
import { photoLibrary } from '#app/platform/photo-library.ts'
import { detour } from '#app/services/photos/detour.ts'

/** The user says which photos the app may see. */
export const chooseAccessible = () => detour(() => photoLibrary.chooseAccessible())

/** Where the app has no settings of its own, the user can still add photos. */
export const allowMore = async () => (await permissions.openSettings()) || chooseAccessible()
