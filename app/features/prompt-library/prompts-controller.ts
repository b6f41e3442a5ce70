import { ChatPrompts } from '#app/data/chat/prompt-library.ts'
import { BaseController } from '#app/kit/controller.ts'
import { MoreRows } from '#app/kit/lists/more-rows.ts'
import { ChatProvider } from '#app/link/http/chat-provider.ts'

/** The public prompts, asked for when they are first shown. What is entered into their forms stays as long as they do. */
export class PromptsController extends BaseController {
  prompts: readonly ChatPrompts[] = []
  readonly more = new MoreRows(async () => {
    const reply = await ChatProvider.instance.promptList()
    this.prompts = ChatPrompts.fromJsonArray(await reply.responseMessage())
    return false
  })
}
