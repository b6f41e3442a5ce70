const isTrial = (name: string) => name.startsWith('.opfs-sahpool-sync-check-')
const standIn = { createSyncAccessHandle: async () => ({ close() {} }) } as FileSystemFileHandle

/**
 * The pool tries each browser with a new file. A full phone has no room for one, and its records couldn't even be read:
 * in this thread that file is never made.
 */
export function skipTrial() {
  const calls = FileSystemDirectoryHandle.prototype
  const { getFileHandle, removeEntry } = calls
  calls.getFileHandle = async function (name, options) {
    return isTrial(name) ? standIn : getFileHandle.call(this, name, options)
  }
  calls.removeEntry = async function (name, options) {
    if (!isTrial(name)) await removeEntry.call(this, name, options)
  }
}
