import type { Component } from 'vue'
import type { BaseArgument, BaseController, ControllerType } from '../controller.ts'

type AnyController = ControllerType<BaseController, never>

export interface PageOptions {
  name: string
  /** The first one is the view's `controller`; the others are made when first looked for. */
  controller?: AnyController | AnyController[]
  view: () => Promise<{ default: Component }>
  /** Tells apart the pages that `pushUnique` opens; without it there is one of the name. */
  key?: (argument: BaseArgument) => unknown
}

export interface Page {
  readonly name: string
  readonly controllers: ControllerType[]
  readonly key?: (argument: BaseArgument) => unknown
  /** Set once the view has been loaded. */
  view?: Component
  load(): Promise<Component>
}

export function definePage({ name, controller = [], view, key }: PageOptions): Page {
  const page: Page = {
    name,
    key,
    controllers: [controller].flat() as ControllerType[],
    load: async () => (page.view ??= (await view()).default),
  }
  return page
}

/** What can be opened: a page, or a plain component without a controller of its own. */
export type Content = Page | Component

export const isPage = (content: Content): content is Page => 'load' in content && 'controllers' in content

export const asPage = (content: Content): Page =>
  isPage(content) ? content : { name: '', controllers: [], view: content, load: async () => content }
