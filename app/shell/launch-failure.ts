/** Says on the launch screen what went wrong, and offers the next step. */
export function showLaunchFailure(error: unknown) {
  const reason = document.createElement('p')
  reason.textContent = `没能打开：${error instanceof Error ? error.message : error}`
  const retry = document.createElement('button')
  retry.textContent = '再试一次'
  retry.className = 'button'
  retry.onclick = () => location.reload()
  const launch = document.querySelector('#launch')!
  launch.removeAttribute('aria-hidden')
  launch.append(reason, retry)
}
