import decodeHeic from 'heic-decode'

/** Few browsers read this form of photo; its size is known before its points are. */
export async function openHeic(photo: Blob) {
  const [picture] = (await decodeHeic.all({ buffer: new Uint8Array(await photo.arrayBuffer()) })) as HeicPicture[]
  const { width, height } = picture!
  const read = async () => new ImageData(new Uint8ClampedArray((await picture!.decode()).data), width, height)
  return { width, height, read }
}

type HeicPicture = Awaited<ReturnType<typeof decodeHeic.all>>[number] & { width: number; height: number }
