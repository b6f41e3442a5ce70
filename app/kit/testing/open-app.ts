import { createApp } from 'vue'
import AppRoot from '../AppRoot.vue'
import '../theme/theme.ts'

/** Puts the app's frame on an empty page; `routes.ts` or `push` says what it shows. */
export function openApp() {
  addElement('meta', { name: 'viewport', content: 'width=device-width' })
  addElement('div', { id: 'app' })
  createApp(AppRoot).mount('#app')
}

const addElement = (tag: string, values: object) =>
  document.body.append(Object.assign(document.createElement(tag), values))
