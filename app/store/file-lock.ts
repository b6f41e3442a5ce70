const lockName = 'Nimbra database'
const callName = 'Nimbra database wanted'

/**
 * One page at a time has the file. `onElsewhere` hears that another one has it; the lock comes when that one
 * closes, or gives the file up because `askForFile` was called. `onWanted` must then close it.
 */
export async function lockFile(onElsewhere: () => void, onWanted: () => void): Promise<void> {
  if (!(await request({ ifAvailable: true }))) {
    onElsewhere()
    await request({})
  }
  new BroadcastChannel(callName).onmessage = onWanted
}

export const askForFile = () => new BroadcastChannel(callName).postMessage('please')

/** Held until the thread ends. */
const request = (options: LockOptions) =>
  new Promise<boolean>((answer, fail) => {
    const hold = (lock: Lock | null) => {
      answer(lock !== null)
      return lock ? new Promise<void>(() => {}) : undefined
    }
    navigator.locks.request(lockName, options, hold).catch(fail)
  })
