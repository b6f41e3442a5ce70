import type { Component } from 'vue'
import type { BaseController, ControllerType } from '../controller.ts'

type ArgvOfController<C> = C extends BaseController<infer Argv> ? Argv : unknown

/** What a view emits with `close`. */
type AnswerOfView<V> = V extends new (...given: never) => { $props: { onClose?: (answer: infer Answer) => unknown } }
  ? Answer
  : unknown

/** The controller may say it; otherwise the view does. */
type AnswerOfPage<C, V> = C extends BaseController<unknown, infer Answer>
  ? unknown extends Answer ? AnswerOfView<V> : Answer
  : unknown

interface PageOptions<C extends BaseController, V extends Component> {
  name: string
  /** The first one is the view's `controller`; the others are made when first looked for. */
  controller?: ControllerType<C, never> | [ControllerType<C, never>, ...ControllerType<BaseController, never>[]]
  view: () => Promise<{ default: V }>
  /** Tells apart the pages that `pushUnique` opens; without it there is one of the name. */
  key?: (argv: ArgvOfController<C>) => unknown
}

/** `Page` alone stands for any page, whatever it takes. */
export interface Page<Argv = never, Answer = unknown> {
  readonly name: string
  readonly controllers: ControllerType[]
  readonly key?: (argv: Argv) => unknown
  /** Set once the view has been loaded. */
  view?: Component
  load(): Promise<Component>
  /** For the compiler alone. */
  readonly answer?: Answer
}

export function definePage<V extends Component, C extends BaseController = BaseController>({
  name,
  controller,
  view,
  key,
}: PageOptions<C, V>): Page<ArgvOfController<C>, AnswerOfPage<C, V>> {
  const page: Page<ArgvOfController<C>, AnswerOfPage<C, V>> = {
    name,
    key,
    controllers: [controller ?? []].flat() as ControllerType[],
    load: async () => (page.view ??= (await view()).default),
  }
  return page
}

/** What can be opened: a page, or a plain component without a controller of its own. */
export type Content = Page | Component

export type ArgvOf<C> = C extends Page<infer Argv> ? Argv : unknown
export type AnswerOf<C> = C extends Page<never, infer Answer> ? Answer : AnswerOfView<C>

const isPage = (content: Content): content is Page => 'load' in content && 'controllers' in content

export const asPage = (content: Content): Page =>
  isPage(content) ? content : { name: '', controllers: [], view: content, load: async () => content }
