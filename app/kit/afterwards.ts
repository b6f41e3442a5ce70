import { defineAsyncComponent, type Component } from 'vue'
import { clock } from '#app/base/clock.ts'
import { debugLog } from '#app/base/log.ts'
import { painted } from './frames.ts'

/** In milliseconds: after that, what a broken line has cost is asked for again. */
export const patience = 3000

/** A part of a page that is loaded once the rest can be seen; when the network fails, as soon as it is back. */
export const afterwards = <T extends Component>(load: () => Promise<T>) =>
  defineAsyncComponent({
    loader: () => painted().then(load),
    onError(error, retry) {
      debugLog('A part of the page is not loaded yet', { error, tag: 'page' })
      clock.after(patience, retry)
    },
  })
