import type { Component } from 'vue'
import { push } from '#app/kit/navigation/stack.ts'

/** Every view in a folder beside this file is a sample and shows one control in all its states. */
const files = import.meta.glob<Component>('./*/*.vue', { import: 'default' })

const nameOf = (path: string) => path.slice('./'.length, -'.vue'.length)

/** By folder and file name, such as `lists/LongList`. */
export const samples = Object.fromEntries(Object.entries(files).map(([path, load]) => [nameOf(path), load]))

export const openSample = async (name: string) => push((await import('./SamplePage.vue')).default, { props: { name } })
