import { isLogin } from '#app/base/login.ts'
import { JpushService } from './jpush-service.ts'

/** Whoever isn't logged in has not yet agreed to it. */
export const start = () => isLogin() && JpushService.instance.start()
