/** What the server takes before it refuses: for honest phones out of reach, for everybody else too little. */

const kilobyte = 1024
const megabyte = 1024 * kilobyte

/** Bytes of one request. */
export const bodies = {
  /** Greetings and log-ins have three thousand. Whoever sends more must show a session first. */
  stranger: 16 * kilobyte,
  /** Fifty very long records, packed and sealed; files come in slices of a megabyte. */
  member: 16 * megabyte,
}

/** Phones send some ten fields, with a short head each. */
export const fieldsOfForm = 50
export const headOfField = 1000

/** Bytes of a text when it is unpacked: a few thousand can stand for millions. */
export const texts = {
  short: 128 * kilobyte,
  /** Fifty very long records. */
  rows: 32 * megabyte,
  /** One record, on a socket. */
  record: 4 * megabyte,
}

/** Messages with rows that are opened at the same time. */
export const openedAtOnce = 4

/** Bytes of all requests that are under way. When they are more, the one that began first is cut off. */
export const bodiesAtOnce = {
  strangers: 16 * megabyte,
  members: 256 * megabyte,
}

/**
 * How often something may happen within a day: by one (a phone number, a user), from one address, which families share,
 * and in all. What a user does on a device on which he has logged in before counts for that device alone.
 */
export const timesADay = {
  /** Each costs money and wakes somebody. */
  codesSent: { onOwnDevice: 20, byOne: 20, fromAddress: 50, inAll: 2000 },
  /** Whoever is refused can still log in by a code. */
  wrongPasswords: { onOwnDevice: 50, byOne: 10, fromAddress: 30, inAll: 100 },
  /** Not limited in all: with a few addresses anybody could keep every new phone out. See `triesOfCode`. */
  wrongCodes: { onOwnDevice: 50, byOne: 10, fromAddress: 30 },
  /**
   * Not limited in all, nor for a calendar: nobody could join any more. A code has eight digits; a thousand users from as
   * many addresses try ten thousand codes a day, and find one in some twenty years.
   */
  wrongInvitations: { byOne: 10, fromAddress: 30 },
  /** A phone is a new device when its app is installed anew. */
  newDevices: { fromAddress: 1000 },
  /** Everybody reads posts, and a comment rings its reader's phone; changes count, too. */
  posts: { byOne: 200 },
  comments: { byOne: 2000 },
  /** Each is told to all phones that show the post. */
  reactions: { byOne: 10_000 },
  /** Of hearts, as many as were given without a pause. */
  handfuls: { byOne: 1000 },
  /** Each may cost money: two for a record, one for all else. */
  questionsToModel: { byOne: 1000 },
} satisfies Record<string, Limit>

/**
 * People whom somebody may ask about within a day though he has nothing to do with them: former members of his calendars,
 * not all families by their numbers.
 */
export const strangersADay = 100

/** Files asked for from one address though there are none of such numbers. Whoever tries out numbers gets no file more. */
export const missingFilesADay = 20_000

/** Bytes of a file that wait in memory until they are taken, or for ever. */
export const sentAtOnce = 128 * kilobyte

/** Files that go to one address at the same time; a phone fetches six. The one that began first is cut off. */
export const downloadsAtOnce = 200

export interface Limit {
  onOwnDevice?: number
  byOne?: number
  fromAddress?: number
  inAll?: number
}

/**
 * How often a log-in code can be tried. The log-in page asks for four digits, and these can be guessed. So after many
 * wrong codes within a day, whoever tried them, each code can be tried once: every guess then costs a message, and as
 * many as are sent in a day find one code in five days. Whoever mistypes only has to ask for another one.
 */
export const triesOfCode = { usually: 5, afterWrongCodes: 100 }

/** Wrong invitations within a day to a calendar whose code has four digits, as phones once made them: then it gets a long one. */
export const triesOfShortCode = 20

/** Characters of what a device is known by: its uuid, its key, and what it says of itself. */
export const introductionTexts = 2000

/** Devices on which nobody has logged in yet; the oldest go first, and introduce themselves again. */
export const strangeDevices = 10_000

/** Devices that may share a uuid: everybody can claim one, and each costs a look at a signature. */
export const devicesOfUuid = 8

/** A device has one; those that broke stay for a minute. The oldest goes first. */
export const socketsOfDevice = 10

/** On all his devices; each can hold two long recordings, some twenty megabytes. */
export const socketsOfUser = 30

/** A record with a very long text, sealed. */
export const socketMessage = 2 * megabyte

/** Bytes of one user's messages that are being answered. When they are more, the next one waits for an answer. */
export const answeredAtOnce = 16 * megabyte

/** Bytes of one user's answers that wait to be read at the other end. When they are more, the one that was sent first is cut off. */
export const unreadAnswers = 64 * megabyte

/** Bytes that wait to be read at the other end. */
export const unreadBySocket = 4 * socketMessage

/** Stored slices of one user, of a megabyte at most: a hundred gigabytes, the photos of many years. */
export const slicesOfUser = 100_000

/** A picture that is larger is sent as it is, however small its place. It is read into memory as a whole. */
export const shrunkPicture = {
  bytes: 64 * megabyte,
  pixels: 250e6,
  /** Of one that can't be read from top to bottom: it lies in memory as a whole, for as long as it is made smaller. */
  pixelsAtOnce: 50e6,
}

/** Bytes of texts that one user may send within a day. A whole diary with its notes has some ten million. */
export const textsADay = 1024 * megabyte

/** Of a text that the assistant reads, more than a person writes at once: it takes some hundredths of a second. */
export const readCharacters = 8000
export const readStatements = 1000

/** Questions of one user to a model, of each kind; his next ones wait. */
export const questionsAtOnce = 4

/** Some models never end: letters of an answer, and bytes of all that comes with it, such as thoughts. */
export const answerCharacters = 5000
export const answerBytes = 8 * megabyte

/** Topics that records are filed under, and words of each: all are looked for in each record. */
export const themesOfCalendar = 500
export const wordsOfTheme = 50

/** Sums that are read out of a record: each becomes a row of the account book. */
export const sumsOfRecord = 100

/** Characters of a row with all its texts: a novel, or a memo with five hundred pictures. A million take less than a tenth of a second to store. */
export const rowCharacters = 1_000_000

/** Of a calendar, a place in one, a tag, or what is said in a talk: many of them are read at once. */
export const listedCharacters = 50_000

/** Of a talk without what is said in it: little more than its title. */
export const talkCharacters = 5000

/** The newest ones. Each question about records opens one: there are thousands after some years. */
export const talksOfUser = 10_000

/** The newest messages. */
export const messagesOfTalk = 1000

/** Whoever logs in gets all of them at once. */
export const calendarsOfUser = 200

/** Of what comes on a socket: one row, and what it is sent for. */
export const messageCharacters = rowCharacters + 10_000

/** Phones know some hundred. */
export const rowColumns = 500

/** Lists within lists. SQLite reads a thousand: a search that meets a row with more of them would fail, whoever asked. */
export const rowDepth = 100

/** Phones send fifty of each table at once. */
export const rowsAtOnce = 1000

/** After so many a file goes that no row shows any more: phones are offline for weeks, and may show it again. */
export const daysWithoutUse = 30

/** Bytes of the disk that no file may take: what people write still finds room. */
export const roomForTexts = 512 * megabyte

/** Characters of a name on the push service, or of a picture's address. */
export const longestAddress = 1000

/** Of a post or a comment: characters beside its pictures, and how many of these. */
export const bodyCharacters = 10_000
export const picturesOfBody = 100

/** Hearts that somebody gives without a pause of seconds. */
export const heartsAtOnce = 1000
