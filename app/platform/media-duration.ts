/** The length of a recording or film in milliseconds; nothing when it is neither. */
export async function mediaDuration(url: string) {
  const media = Object.assign(new Audio(), { preload: 'metadata', src: url })
  return (await happens(media, 'loadedmetadata')) ? durationOf(media) : undefined
}

/** What a browser has recorded doesn't tell its length before its end was read. */
export async function durationOf(media: HTMLMediaElement) {
  if (media.duration === Infinity) {
    media.currentTime = Number.MAX_SAFE_INTEGER
    await happens(media, 'seeked')
  }
  return Number.isFinite(media.duration) ? media.duration * 1000 : undefined
}

/** False when the media fails instead. */
export const happens = (media: HTMLMediaElement, event: keyof HTMLMediaElementEventMap) =>
  new Promise<boolean>((done) => {
    media.addEventListener(event, () => done(true), { once: true })
    media.addEventListener('error', () => done(false), { once: true })
  })
