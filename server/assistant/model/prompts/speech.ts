/** Those who hear write on in the same way: simple characters, with punctuation. */
export const speechHint = '以下是普通话的句子，用简体中文，带标点。'
