/*
 * Checks that an overlay figure hides and shows again as real navigation entries open and close.
 */
import { expect, test } from 'vitest'
import { make } from '../controller.ts'
import { Entry } from '../navigation/entry.ts'
import { asPage } from '../navigation/page.ts'
import { YeYeOverlayController } from './yeye-overlay-controller.ts'

function openPage() {
  const page = new Entry(asPage({}), { name: '', frame: {} }, {})
  page.open()
  return page
}

test('the figure steps aside until the last page above it has gone', () => {
  const figure = make(YeYeOverlayController, { arguments: {} })
  const [first, second] = [openPage(), openPage()]
  expect(figure.isHidden).toBe(true)
  // The second page found the figure hidden already, so closing it brings nothing back.
  second.close()
  expect(figure.isHidden).toBe(true)
  first.close()
  expect(figure.isHidden).toBe(false)
  figure.close()
  // A closed figure has left the list, so new pages pass it by.
  openPage()
  expect(figure.isHidden).toBe(false)
})
