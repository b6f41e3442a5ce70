import { shallowReactive } from 'vue'
import { temporalReady } from '#app/base/temporal.ts'
import { DbFileInfo } from '#app/data/file/db-file-info.ts'
import { DbFileInfoSourceType } from '#app/data/file/file-kinds.ts'
import { push } from '#app/kit/navigation/stack.ts'
import { openApp } from '#app/kit/testing/open-app.ts'
import { setObserve } from '#app/store/row.ts'
import PostPictures from '../PostPictures.vue'

/** One across, one that is taller than the screen, and one whose address doesn't say its size: a square. */
export async function openPictures() {
  await temporalReady
  setObserve(shallowReactive)
  const files = ['a.png?original_size=1000x500', 'b.png?original_size=300x3000', 'assets/duskleaf/yeye.svg'].map(
    (networkUri) => new DbFileInfo(DbFileInfoSourceType.networkImage, { networkUri }),
  )
  openApp()
  push(PostPictures, { props: { files } })
}
