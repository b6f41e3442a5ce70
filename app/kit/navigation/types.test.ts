import { expectTypeOf, test } from 'vitest'
import { BaseController } from '../controller.ts'
import { definePage } from './page.ts'
import { toNamed, type NamedPages } from './routes.ts'
import { push } from './stack.ts'

class NoteController extends BaseController<number, string> {}

const view = async () => ({ default: {} })
const notePage = definePage({ name: '/note', controller: NoteController, view })
const plainPage = definePage({ name: '/plain', view })

test('the compiler refuses a wrong argument, a wrong answer and an unknown name', () => {
  expectTypeOf(() => push(notePage, { argv: 7 })).returns.resolves.toEqualTypeOf<string | undefined>()
  // Compiled, but never run.
  return () => {
    // @ts-expect-error: an argument of another type
    void push(notePage, { argv: '7' })
    // @ts-expect-error: none
    void push(notePage)
    // @ts-expect-error: one too many
    void push(plainPage, { argv: 7 })
    // @ts-expect-error: no such route
    void toNamed('/hone')
    // @ts-expect-error: the table doesn't say that this page takes an argument
    void ({ '/topic': async () => notePage } satisfies NamedPages)
    // @ts-expect-error: another answer
    new NoteController().popAndBack(7)
  }
})
