/** The length of a recording or film in milliseconds; nothing when it is neither. */
export async function mediaDuration(url: string) {
  const media = Object.assign(new Audio(), { preload: 'metadata', src: url })
  return (await happens(media, 'loadedmetadata')) ? durationOf(media) : undefined
}

export const durationOf = ({ duration }: HTMLMediaElement) =>
  Number.isFinite(duration) ? duration * 1000 : undefined

/** False when the media fails instead. */
export const happens = (media: HTMLMediaElement | HTMLImageElement, event: keyof HTMLMediaElementEventMap) =>
  new Promise<boolean>((done) => {
    media.addEventListener(event, () => done(true), { once: true })
    media.addEventListener('error', () => done(false), { once: true })
  })
