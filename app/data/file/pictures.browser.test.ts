/*
 * Checks in a browser page where pictures come from, how they are shrunk and shared, and which
 * files `loadFile` accepts as photos. The modules are loaded into the page and handed to
 * `evaluate`, whose callbacks run there and see only what is passed to them. In the first test the
 * order counts: the small copy must be made before the phone's file is removed.
 */
import { readFile } from 'node:fs/promises'
import { expect, test } from 'vitest'
import { loadModule, sources } from '#tests/support/modules.ts'
import { openPhone } from '#tests/support/phone.ts'

type Pictures = typeof import('./pictures.ts')
type Files = typeof import('#app/platform/files.ts')
type Copies = typeof import('./local-copy.ts')
type Records = typeof import('./db-file-info.ts')
type Login = typeof import('#app/base/login.ts')

const beach = [...(await readFile('app/platform/testing/beach.jpg'))]

test('a picture comes small from this phone, also when its file is gone, and the logo for none', async () => {
  const { page } = await openPhone(sources)
  const pictures = await loadModule<Pictures>(page, '/app/data/file/pictures.ts')
  const files = await loadModule<Files>(page, '/app/platform/files.ts')
  const login = await loadModule<Login>(page, '/app/base/login.ts')
  const asked: string[] = []
  // Only pictures of user 99 are answered here, and their queries are noted to show which size was
  // asked for.
  await page.route('**/upload/photo/x/99-*', (route) => {
    asked.push(route.request().url().split('?')[1]!)
    return route.fulfill({ path: 'app/platform/testing/beach.jpg' })
  })
  const seen = await pictures.evaluate(
    async ({ getImageProvider }, { files: { files }, login, beach }) => {
      const address = `${location.origin}/upload/photo/MjAyNC0wNQ==/88-57.jpg?d=1`
      const ends: (() => void)[] = []
      const owner = { own: (end: never) => ends.push(end) }
      // `getImageProvider` answers at once with an empty address that is filled in later, so this
      // polls until it is there. The collected ends are never run, so the pool counts each picture
      // as held.
      const show = async (reference: string, size?: number) => {
        const picture = getImageProvider(owner, reference, { size })
        while (!picture.url) await new Promise((done) => setTimeout(done, 10))
        return picture.url
      }
      const heightOf = async (url: string) => (await createImageBitmap(await (await fetch(url)).blob())).height

      login.setLoginUserId(88)
      await files.write('Nimbra/Photo/88-57.jpg', new Uint8Array(beach))
      const whole = await heightOf(await show(address))
      const small = await show(address, 15)
      // From here on 88-57 can only come from what was made before. Sizes 15 and 16 both round up
      // to 32 (at two device pixels per unit: 30 and 32), so they share one key in the pool and
      // one address.
      await files.remove('Nimbra/Photo/88-57.jpg')
      return {
        heights: [whole, await heightOf(small), await heightOf(await show(address, 16))],
        isShared: (await show(address, 15)) === small,
        none: await show(`${location.origin}/upload/note/x/88-58.mp4`, 15),
        others: await heightOf(await show(`${location.origin}/upload/photo/x/99-1.jpg?d=1`, 15)),
        heic: (await show(`${location.origin}/upload/photo/x/99-2.heic`)).split('?')[1],
        own: await show('assets/duskleaf/men.png'),
      }
    },
    { files, login, beach },
  )
  // 60 is the height of the whole picture. `others` is 32 although the route sends that whole
  // picture, because `fromServer` shrinks a reply that is larger than asked.
  expect(seen).toEqual({
    heights: [60, 32, 32],
    isShared: true,
    others: 32,
    heic: 'size=4096x4096',
    none: '/assets/images/logo.svg',
    own: '/assets/duskleaf/men.svg',
  })
  // One request only: the HEIC address is returned without being loaded.
  expect(asked).toEqual(['d=1&size=32x32'])
})

test('a photo that is none is refused, and a real one taken', async () => {
  const { page } = await openPhone(sources)
  const copies = await loadModule<Copies>(page, '/app/data/file/local-copy.ts')
  const records = await loadModule<Records>(page, '/app/data/file/db-file-info.ts')
  const heic = [...(await readFile('server/testing/photo.heic'))]
  const add = (name: string, type: string, content: number[]) =>
    copies.evaluate(
      ({ loadFile }, { records, name, type, content }) =>
        loadFile(new records.DbFileInfo('photo'), new File([new Uint8Array(content)], name, { type })).then(
          () => 'taken',
          ({ message }) => message as string,
        ),
      { records, name, type, content },
    )
  const refused = '照片无法读取，没有添加'
  // Name and type choose the way through `checkPicture`: without a type, the HEIC files are judged
  // by `images.size`; a JPEG type is tried with `isShowable` first and gets `images.size` as a
  // second chance. So HEIC bytes under a JPEG name may pass, while three stray bytes fail both.
  expect({
    heic: await add('IMG_7.HEIC', '', heic),
    cutHeic: await add('IMG_7.HEIC', '', heic.slice(0, 200)),
    noHeic: await add('IMG_7.HEIC', '', [1, 2, 3]),
    cutJpeg: await add('IMG_7.jpg', 'image/jpeg', beach.slice(0, -20)),
    renamedHeic: await add('IMG_7.jpg', 'image/jpeg', heic),
    noJpeg: await add('IMG_7.jpg', 'image/jpeg', [1, 2, 3]),
  }).toEqual({ heic: 'taken', cutHeic: refused, noHeic: refused, cutJpeg: 'taken', renamedHeic: 'taken', noJpeg: refused })
})
