import { openModule } from '#tests/support/modules.ts'

/** A phone with nothing but the samples; `open` shows one as it is at first. */
export async function samplesOnPhone() {
  const { phone, module } = await openModule<typeof import('./open.ts')>('/app/features/samples/testing/open.ts')
  return { page: phone.page, open: module.open }
}
