import { start } from './shell/main.ts'

void start()

if (import.meta.env.PROD) {
  addEventListener('load', () => void navigator.serviceWorker?.register('/service-worker.js'))
}
