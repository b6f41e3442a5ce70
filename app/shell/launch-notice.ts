interface Step {
  label: string
  run(): void
}

/** Covers everything with a notice and the one thing the user can do about it. Answers with what hides it. */
export function showLaunchNotice(text: string, { label, run }: Step) {
  const notice = document.createElement('p')
  notice.textContent = text
  const button = document.createElement('button')
  button.textContent = label
  button.className = 'button'
  const screen = document.createElement('div')
  screen.className = 'launch-notice'
  screen.append(notice, button)
  document.body.append(screen)
  button.onclick = () => {
    screen.remove()
    run()
  }
  return () => screen.remove()
}

export const startAgain: Step = { label: '再试一次', run: () => location.reload() }
