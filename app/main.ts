import '#app/shell/database-thread.ts'

// The database starts while the rest is still loading.
const { start } = await import('#app/shell/main.ts').catch(offerAgain)
await start()

/** So early there is nothing but the launch screen that could say it. */
function offerAgain(error: unknown): never {
  const button = document.createElement('button')
  button.textContent = '没有下载完整，再试一次'
  button.onclick = () => location.reload()
  const launch = document.querySelector('#launch')!
  launch.append(button)
  launch.removeAttribute('aria-hidden')
  throw error
}
