/*
 * Answers what the two switches for reminders and pinning show, and sends the user to the phone's
 * settings when a permission is missing. Both permissions are looked up on opening; from the first
 * touch on, the user's choice covers what the phone said.
 */
import { appName } from '#app/base/environment.ts'
import { BaseController } from '#app/kit/controller.ts'
import { confirm } from '#app/kit/dialog/dialog.ts'
import { permissions, type Permission } from '#app/platform/permissions.ts'

type Asked = Extract<Permission, 'notifications' | 'battery'>

/** Whether the phone lets reminders work, and the way to its settings where it doesn't. */
export class NotificationController extends BaseController {
  permissionStatus: Record<Asked, boolean> = { notifications: false, battery: false }
  /** What was last chosen here; until then the phone's permission shows. */
  reminderChoice?: boolean
  pinnedChoice?: boolean

  override onInit() {
    return this.initSearchPermissionStatus()
  }

  async initSearchPermissionStatus() {
    await Promise.all([this.look('notifications'), this.look('battery')])
  }

  get isReminding() {
    // `??` passes over undefined only, so a choice of false also wins over a granted permission.
    return this.reminderChoice ?? this.permissionStatus.notifications
  }

  get isPinned() {
    return this.pinnedChoice ?? this.permissionStatus.battery
  }

  async chooseReminder(isOn: boolean) {
    // Set before anything is awaited, so the switch moves at once and stays where it was put even
    // if the phone refuses.
    this.reminderChoice = isOn
    if (!isOn || this.permissionStatus.notifications || (await permissions.openSettings())) return
    const way = `请手动打开 设置 -> 通知 -> 搜索应用【${appName}】 -> 通知管理 -> 选择允许通知`
    await confirm('无法打开设置', way, { confirm: '取消', cancel: '' })
  }

  async choosePinned(isOn: boolean) {
    this.pinnedChoice = isOn
    if (!isOn || this.permissionStatus.battery) return
    if ((await permissions.request('battery')) !== 'granted') await permissions.openSettings()
  }

  private async look(permission: Asked) {
    const isGranted = (await permissions.status(permission)) === 'granted'
    // Spread after the await: the two lookups run side by side, and a copy taken earlier would
    // undo the other's answer.
    this.permissionStatus = { ...this.permissionStatus, [permission]: isGranted }
  }
}
