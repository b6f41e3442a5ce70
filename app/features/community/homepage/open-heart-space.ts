import type { BaseController } from '#app/kit/controller.ts'

/** Presents the community to a user who is there for the first time. */
export async function openHeartSpace(_prevController: BaseController) {}
