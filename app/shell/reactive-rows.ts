/*
 * Has the store make its rows shallowly reactive, so that changed fields redraw the page.
 */
import { shallowReactive } from 'vue'
import { setObserve } from '#app/store/row.ts'

setObserve(shallowReactive)
