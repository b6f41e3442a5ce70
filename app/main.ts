document.querySelector('#app')!.textContent = '叶叶手记正在搭建中。'

if (import.meta.env.PROD) {
  addEventListener('load', () => void navigator.serviceWorker?.register('/service-worker.js'))
}
