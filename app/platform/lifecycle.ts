import { PhoneState } from './phone-state.ts'

export type LifecycleState = 'resumed' | 'inactive' | 'paused' | 'detached'

/** Where the app stands: in front, in front without the focus, in the background, or closing. */
export const lifecycle = new PhoneState<LifecycleState>('lifecycle', 'resumed')

if ('document' in globalThis) followPage()

function followPage() {
  const look = () => lifecycle.set(stateOfPage())
  document.addEventListener('visibilitychange', look)
  for (const event of ['focus', 'blur', 'pageshow']) addEventListener(event, look)
  addEventListener('pagehide', () => lifecycle.set('detached'))
  look()
}

function stateOfPage(): LifecycleState {
  if (document.visibilityState === 'hidden') return 'paused'
  return document.hasFocus() ? 'resumed' : 'inactive'
}
