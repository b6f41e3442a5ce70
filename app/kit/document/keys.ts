/*
 * Binds keys to undoing, breaking lines and leaving a line's kind, and leaves other keys to
 * ProseMirror's base keymap. A command that returns false lets the next one try. Dispatch may be
 * missing when somebody only asks whether a command applies.
 */
import { baseKeymap, chainCommands } from 'prosemirror-commands'
import { redo, undo } from 'prosemirror-history'
import { keymap } from 'prosemirror-keymap'
import type { Command } from 'prosemirror-state'
import type { JsonMap } from '#app/base/json.ts'
import { kinds, setFormat } from './formats.ts'
import { formatsIn, schema } from './schema.ts'

const kindIn = (formats: JsonMap) => kinds.find((kind) => formats[kind])

/** At the start of an item or a title the line first becomes a plain one. */
const leaveKind: Command = (state, dispatch) => {
  const { empty, $from } = state.selection
  const kind = kindIn(formatsIn($from.parent))
  // Within the text, with a selection or on a plain line the key is passed on, so that Backspace
  // deletes as usual.
  if (!empty || $from.parentOffset || !kind) return false
  dispatch?.(setFormat(state, kind, undefined))
  return true
}

/**
 * Enter in an empty item ends the list here instead of adding another empty item.
 */
const leaveEmptyItem: Command = (state, dispatch) =>
  state.selection.$from.parent.content.size === 0 && leaveKind(state, dispatch)

/** Below an item stands the next one, not yet done; below a title its text. */
function formatsBelow({ header, list, ...formats }: JsonMap): JsonMap {
  return list ? { ...formats, list: list === 'checked' ? 'unchecked' : list } : formats
}

const breakLine: Command = (state, dispatch) => {
  const { tr, selection, storedMarks } = state
  // Read before the selection is deleted and the line split, so that typing goes on in the same
  // formats on the new line.
  const marks = storedMarks ?? selection.$from.marks()
  const { $from } = tr.deleteSelection().selection
  const formats = formatsIn($from.parent)
  const isAtEnd = $from.parentOffset === $from.parent.content.size
  // A break in the middle gives both halves the same kind, so a split title becomes two titles. At
  // the end of a checked item the new one is unchecked.
  const attrs = { formats: isAtEnd ? formatsBelow(formats) : formats }
  dispatch?.(tr.split($from.pos, 1, [{ type: schema.nodes.line!, attrs }]).ensureMarks(marks).scrollIntoView())
  return true
}

/**
 * The order counts: the base keymap has its own Enter and Backspace, which may act only after
 * these.
 */
export const keys = [
  keymap({
    'Mod-z': undo,
    'Mod-y': redo,
    'Shift-Mod-z': redo,
    Enter: chainCommands(leaveEmptyItem, breakLine),
    'Shift-Enter': breakLine,
    Backspace: leaveKind,
  }),
  keymap(baseKeymap),
]
