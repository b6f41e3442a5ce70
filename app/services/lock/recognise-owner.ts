import { BiometricError, biometrics, type BiometricFault } from '#app/platform/biometrics.ts'

const prompt = {
  reason: '请用您的小脸蛋或萌萌的指纹进行验证吧',
  title: '小可爱验证',
  hint: '请验证您的身份哦',
  cancel: '取消',
}

export const isCheckLocalAuth = async () => (await biometrics.enrolled()).length > 0

/** Has the phone remember its owner; false where it doesn't recognise him right afterwards. */
export const learnOwner = () => ask(() => biometrics.learn(prompt))

/** Whether the phone knows who holds it, or why it can't tell. */
export const recogniseOwner = () => ask(() => biometrics.authenticate(prompt))

async function ask(question: () => Promise<boolean>): Promise<boolean | BiometricFault> {
  if (!(await isCheckLocalAuth())) return 'NotEnrolled'
  try {
    return await question()
  } catch (error) {
    if (error instanceof BiometricError) return error.code
    throw error
  }
}
