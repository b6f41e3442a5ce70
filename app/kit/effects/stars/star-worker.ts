import type { Cancel } from '#app/base/lifetime.ts'
import { follow } from '../follow-frames.ts'
import type { Size } from '../painter.ts'
import { StarPainter } from './star-painter.ts'

/** What a page tells of its sky: first the canvas, then how large that is and whether anybody sees it. */
export type SkyNews = { canvas: OffscreenCanvas; starCount: number } | { size: Size; density: number } | { isSeen: boolean }

let painter: StarPainter
let rest: Cancel | undefined

addEventListener('message', ({ data: news }: MessageEvent<SkyNews>) => {
  if ('canvas' in news) painter = new StarPainter(news.canvas, news.starCount)
  else if ('size' in news) painter.resize(news.size, news.density)
  else if (news.isSeen) rest = follow((frames) => painter.paint(frames))
  else rest?.()
})
