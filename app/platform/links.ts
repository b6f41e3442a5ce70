/** Opens an address outside the app: a web page, a telephone number, the app's page in the market. */
export const openLink = (address: string) => void open(address, '_blank', 'noopener')
