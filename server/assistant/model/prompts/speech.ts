/** Those who hear write on in the same way: simple characters, with punctuation. */
export const speechHint = '今天带宝宝去了公园，花了三十八块钱，很开心。'
