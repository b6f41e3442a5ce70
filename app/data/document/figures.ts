import Delta, { type Op } from 'quill-delta'
import type { Operation } from './document.ts'

const number = '[\\d０-９零〇一二两三四五六七八九十百千万亿]+(?:[.,:．：][\\d０-９]+)*'

/** 36.5, 1,200, 08:30, 三十五, 3万5, 8点半, 2小时30分 and 3块5 are one each. */
const figures = new RegExp(`(${number}(?:个半)?(?:(?:点|小时|块)(?:半|${number}(?:分钟?)?)?)?)`)

export const isFigure = ({ insert }: Op) => typeof insert === 'object' && 'figure' in insert

/** While texts are joined each figure is one letter: of 35 and 38 no 358 can come. */
export function foldFigures(document: Operation[]): Operation[] {
  const folded = new Delta()
  for (const { insert, attributes } of document)
    for (const [index, piece] of (typeof insert === 'string' ? insert.split(figures) : [insert]).entries()) {
      const last = folded.ops.at(-1)
      // The rest of one that is partly bold belongs to it.
      const isWhole = index % 2 === 1 && !(last && isFigure(last))
      folded.insert(isWhole ? { figure: piece } : piece, attributes)
    }
  return folded.ops as Operation[]
}

/** Two that have come together stay two. */
export function unfoldFigures({ ops }: Delta): Operation[] {
  const unfold = (step: Op, index: number) => {
    if (!isFigure(step)) return step.insert!
    const { figure } = step.insert as { figure: string }
    return index && isFigure(ops[index - 1]!) ? ` ${figure}` : figure
  }
  return ops.reduce((document, step, index) => document.insert(unfold(step, index), step.attributes), new Delta()).ops as Operation[]
}
