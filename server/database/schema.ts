const first = `
CREATE TABLE IF NOT EXISTS settings (
  name TEXT PRIMARY KEY,
  value TEXT NOT NULL
) STRICT, WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS devices (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  uuid TEXT NOT NULL UNIQUE,
  public_key TEXT NOT NULL,
  push_id TEXT,
  info TEXT NOT NULL DEFAULT '{}'
) STRICT;

CREATE TABLE IF NOT EXISTS users (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  account TEXT UNIQUE,
  password TEXT,
  record TEXT NOT NULL
) STRICT;

CREATE TABLE IF NOT EXISTS sessions (
  device_id INTEGER PRIMARY KEY REFERENCES devices,
  user_id INTEGER NOT NULL REFERENCES users,
  fingerprint TEXT NOT NULL
) STRICT;
CREATE INDEX IF NOT EXISTS sessions_of_user ON sessions (user_id);

CREATE TABLE IF NOT EXISTS sms_codes (
  phone TEXT PRIMARY KEY,
  code TEXT NOT NULL,
  expires INTEGER NOT NULL
) STRICT, WITHOUT ROWID;

-- Whatever phones share. A row lives in a calendar, whose members read it, or belongs to one user alone.
CREATE TABLE IF NOT EXISTS rows (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  kind TEXT NOT NULL,
  calendar_id INTEGER NOT NULL,
  owner_id INTEGER NOT NULL,
  uuid INTEGER NOT NULL,
  updated_at TEXT NOT NULL,
  edited_at TEXT NOT NULL,
  content TEXT NOT NULL,
  UNIQUE (kind, uuid, calendar_id, owner_id)
) STRICT;
CREATE INDEX IF NOT EXISTS rows_of_calendar ON rows (calendar_id, kind, updated_at);
CREATE INDEX IF NOT EXISTS tags_by_name ON rows (calendar_id, content ->> 'name') WHERE kind = 'DbTags';

CREATE TABLE IF NOT EXISTS members (
  calendar_id INTEGER NOT NULL,
  user_id INTEGER NOT NULL,
  row_id INTEGER,
  PRIMARY KEY (calendar_id, user_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS calendars_of_member ON members (user_id);

-- One stream for each user: a row that changes again moves to the end of it.
CREATE TABLE IF NOT EXISTS changes (
  position INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id INTEGER NOT NULL,
  kind TEXT NOT NULL,
  row_id INTEGER NOT NULL REFERENCES rows,
  UNIQUE (user_id, row_id)
) STRICT;
CREATE INDEX IF NOT EXISTS changes_in_order ON changes (user_id, kind, position);

CREATE TABLE IF NOT EXISTS file_parts (
  user_id INTEGER NOT NULL,
  number INTEGER NOT NULL,
  arriving INTEGER NOT NULL,
  start INTEGER NOT NULL,
  bytes BLOB NOT NULL,
  PRIMARY KEY (user_id, number, arriving, start)
) STRICT;
`

/**
 * - A device is its key: another key under a known uuid is another device.
 * - A log-in code belongs to the device that asked for it, and dies of wrong tries.
 * - Main calendars have their style back: members could change it, and their owners were logged out.
 */
const devicesByKey = `
CREATE TABLE devices_by_key (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  uuid TEXT NOT NULL,
  public_key TEXT NOT NULL,
  push_id TEXT,
  info TEXT NOT NULL DEFAULT '{}',
  UNIQUE (uuid, public_key)
) STRICT;
INSERT INTO devices_by_key SELECT id, uuid, public_key, push_id, info FROM devices;
DROP TABLE devices;
ALTER TABLE devices_by_key RENAME TO devices;

-- Who has logged in on a device at any time.
CREATE TABLE users_of_devices (
  device_id INTEGER NOT NULL REFERENCES devices,
  user_id INTEGER NOT NULL REFERENCES users,
  PRIMARY KEY (device_id, user_id)
) STRICT, WITHOUT ROWID;
INSERT INTO users_of_devices SELECT device_id, user_id FROM sessions;
ALTER TABLE sessions ADD COLUMN is_used INTEGER NOT NULL DEFAULT 1;

-- The start of each signature that a device has sent.
CREATE TABLE signatures (
  device_id INTEGER NOT NULL REFERENCES devices ON DELETE CASCADE,
  start INTEGER NOT NULL,
  PRIMARY KEY (device_id, start)
) STRICT, WITHOUT ROWID;

DROP TABLE sms_codes;
CREATE TABLE sms_codes (
  phone TEXT NOT NULL,
  device_id INTEGER NOT NULL REFERENCES devices ON DELETE CASCADE,
  code TEXT NOT NULL,
  expires INTEGER NOT NULL,
  tries_left INTEGER NOT NULL,
  PRIMARY KEY (phone, device_id)
) STRICT, WITHOUT ROWID;

UPDATE rows SET content = json_set(content, '$.style', 'privateCalendar')
  WHERE kind = 'DbAppsCalendar' AND NOT content ->> 'is_can_delete';
`

/** Two edits may have the same time. */
const editsInShort = "ALTER TABLE rows ADD COLUMN edit TEXT NOT NULL DEFAULT ''"

/** What was made of a picture goes with it. */
const smallPictures = `
CREATE TABLE small_pictures (
  user_id INTEGER NOT NULL,
  number INTEGER NOT NULL,
  size INTEGER NOT NULL,
  bytes BLOB NOT NULL,
  PRIMARY KEY (user_id, number, size)
) STRICT;
CREATE TRIGGER small_pictures_go AFTER DELETE ON file_parts WHEN old.start = 0 AND NOT old.arriving BEGIN
  DELETE FROM small_pictures WHERE user_id = old.user_id AND number = old.number;
END;
`

const filesLetGo = `
-- Files that a row has ceased to show, and when.
CREATE TABLE files_let_go (
  user_id INTEGER NOT NULL,
  number INTEGER NOT NULL,
  since INTEGER NOT NULL,
  PRIMARY KEY (user_id, number)
) STRICT, WITHOUT ROWID;
CREATE INDEX records_of_files ON rows (content ->> 'unique_number') WHERE kind = 'DbFileInfo';
`

/** What the assistant looks through. */
const talks = `
CREATE INDEX records_by_day ON rows (calendar_id, content ->> 'event_date') WHERE kind = 'DbMenstruation';
CREATE INDEX messages_of_session ON rows (owner_id, content ->> 'chat_session_id') WHERE kind = 'DbChatLogs';
`

/** A record's entries in the account book, each with the sum that it was made of, as it was last read. */
const entries = `
CREATE TABLE entries (
  row_id INTEGER PRIMARY KEY REFERENCES rows ON DELETE CASCADE,
  record_id INTEGER NOT NULL REFERENCES rows ON DELETE CASCADE,
  position INTEGER NOT NULL,
  reading TEXT NOT NULL,
  is_gone INTEGER NOT NULL
) STRICT;
CREATE INDEX entries_of_record ON entries (record_id, position);
`

const countComments = `
CREATE TRIGGER comments_come AFTER INSERT ON comments BEGIN
  UPDATE posts SET reply_number = reply_number + 1 WHERE id = new.post_id;
  UPDATE comments SET reply_number = reply_number + 1 WHERE id = new.parent_id;
END;
CREATE TRIGGER comments_go AFTER DELETE ON comments BEGIN
  UPDATE posts SET reply_number = reply_number - 1 WHERE id = old.post_id;
  UPDATE comments SET reply_number = reply_number - 1 WHERE id = old.parent_id;
END;`

/**
 * Posts for everybody, and what comes of them. Counts follow from what is counted, so that whatever goes, alone or with
 * what it belonged to, is counted no longer.
 */
const community = `
CREATE TABLE posts (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  channel_id INTEGER NOT NULL,
  user_id INTEGER NOT NULL REFERENCES users,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL,
  content TEXT NOT NULL,
  "like" INTEGER NOT NULL DEFAULT 0,
  dis_like INTEGER NOT NULL DEFAULT 0,
  love INTEGER NOT NULL DEFAULT 0,
  favorite INTEGER NOT NULL DEFAULT 0,
  share INTEGER NOT NULL DEFAULT 0,
  report INTEGER NOT NULL DEFAULT 0,
  reply_number INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX posts_of_channel ON posts (channel_id);
CREATE INDEX posts_of_user ON posts (user_id);
CREATE INDEX latest_posts_of_user ON posts (user_id, created_at);

-- A reply lies under a comment that is none itself.
CREATE TABLE comments (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  post_id INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
  parent_id INTEGER REFERENCES comments ON DELETE CASCADE,
  user_id INTEGER NOT NULL REFERENCES users,
  reply_user_id INTEGER NOT NULL,
  created_at TEXT NOT NULL,
  content TEXT NOT NULL,
  "like" INTEGER NOT NULL DEFAULT 0,
  report INTEGER NOT NULL DEFAULT 0,
  reply_number INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX comments_of_post ON comments (post_id, parent_id);
CREATE INDEX replies_of_comment ON comments (parent_id);
CREATE INDEX latest_comments_of_user ON comments (user_id, created_at);
${countComments}

-- What somebody thinks of a post: like, dis_like, love, favorite, share, report.
CREATE TABLE post_reactions (
  user_id INTEGER NOT NULL REFERENCES users,
  kind TEXT NOT NULL,
  post_id INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
  PRIMARY KEY (user_id, kind, post_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX reactions_of_post ON post_reactions (post_id, user_id);
${countReactions('post', ['like', 'dis_like', 'love', 'favorite', 'share', 'report'])}

CREATE TABLE comment_reactions (
  user_id INTEGER NOT NULL REFERENCES users,
  kind TEXT NOT NULL,
  comment_id INTEGER NOT NULL REFERENCES comments ON DELETE CASCADE,
  PRIMARY KEY (user_id, kind, comment_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX reactions_of_comment ON comment_reactions (comment_id, user_id);
${countReactions('comment', ['like', 'report'])}

-- Whoever comes again gets a new id: the latest has the highest.
CREATE TABLE visits (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  owner_id INTEGER NOT NULL REFERENCES users,
  visitor_id INTEGER NOT NULL REFERENCES users,
  visit_count INTEGER NOT NULL,
  created_at TEXT NOT NULL,
  updated_at TEXT NOT NULL,
  UNIQUE (owner_id, visitor_id)
) STRICT;
CREATE INDEX visits_in_order ON visits (owner_id, id);
CREATE INDEX visits_of_visitor ON visits (visitor_id);

-- Each user's tasks of a day, by their names in the list of tasks.
CREATE TABLE growth_tasks (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id INTEGER NOT NULL REFERENCES users,
  day TEXT NOT NULL,
  name TEXT NOT NULL,
  finished_at TEXT,
  UNIQUE (user_id, day, name)
) STRICT;

CREATE TABLE coin_records (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  user_id INTEGER NOT NULL REFERENCES users,
  title TEXT NOT NULL,
  amount INTEGER NOT NULL,
  is_income INTEGER NOT NULL,
  source TEXT NOT NULL,
  created_at TEXT NOT NULL
) STRICT;
CREATE INDEX coins_of_user ON coin_records (user_id);

-- What a user was told of another today: the same isn't told twice a day.
CREATE TABLE told (
  sender_id INTEGER NOT NULL REFERENCES users,
  receiver_id INTEGER NOT NULL REFERENCES users,
  kind TEXT NOT NULL,
  target_id INTEGER NOT NULL,
  day TEXT NOT NULL,
  PRIMARY KEY (sender_id, receiver_id, kind, target_id)
) STRICT, WITHOUT ROWID;
CREATE INDEX told_to_receiver ON told (receiver_id);
CREATE INDEX inbox ON rows (owner_id, updated_at) WHERE kind = 'DbMessages';
`

const toldAgain = `
-- Hearts that were counted, as many as were given without a pause: phones tell of them until they get an answer.
CREATE TABLE handfuls (
  user_id INTEGER NOT NULL REFERENCES users,
  uuid INTEGER NOT NULL,
  PRIMARY KEY (user_id, uuid)
) STRICT, WITHOUT ROWID;
CREATE INDEX messages_about_post ON rows ((content ->> 'options') ->> 'post_id') WHERE kind = 'DbMessages';
`

/** A code with which its device has logged in. */
const usedCodes = 'ALTER TABLE sms_codes ADD COLUMN is_used INTEGER NOT NULL DEFAULT 0'

/** Whatever deletes a row looks for those who follow it. */
const followersOfRows = 'CREATE INDEX changes_of_row ON changes (row_id)'

const chores = `
-- What is done piece by piece.
CREATE TABLE chores (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  name TEXT NOT NULL,
  user_id INTEGER NOT NULL,
  calendar_id INTEGER NOT NULL,
  done INTEGER NOT NULL DEFAULT 0
) STRICT;
CREATE INDEX rows_by_home ON rows (calendar_id, owner_id);
CREATE INDEX messages_by_sender ON rows (content ->> 'user_id') WHERE kind = 'DbMessages';
`

/** Also those without a day of their own. */
const datedRecords = `
DROP INDEX records_by_day;
CREATE INDEX records_by_date ON rows (calendar_id, coalesce(content ->> 'event_date', content ->> 'created_at', ''))
  WHERE kind = 'DbMenstruation';
`

/** Few among the tags of a calendar, and asked for with each record. */
const themes = `
CREATE INDEX themes_of_calendar ON rows (calendar_id, updated_at)
  WHERE kind = 'DbTags' AND (instr(content, '"userTheme"') OR instr(content, '"fixed"'));
`

/** Chores are about posts, too. */
const quotes = `
ALTER TABLE chores RENAME COLUMN calendar_id TO target_id;
CREATE INDEX messages_about_comment ON rows ((content ->> 'options') ->> 'comment_id') WHERE kind = 'DbMessages';
`

/** A post goes at once, its comments piece by piece: so their column refers to nothing any more. */
const commentsApart = `
DROP TRIGGER comments_come;
DROP TRIGGER comments_go;
DROP INDEX comments_of_post;
ALTER TABLE comments RENAME COLUMN post_id TO former_post_id;
ALTER TABLE comments ADD COLUMN post_id INTEGER NOT NULL DEFAULT 0;
UPDATE comments SET post_id = former_post_id;
ALTER TABLE comments DROP COLUMN former_post_id;
CREATE INDEX comments_of_post ON comments (post_id, parent_id);
${countComments}
`

const fileVersions = `
-- Which slices are the file, and which are still arriving.
CREATE TABLE file_versions (
  user_id INTEGER NOT NULL,
  number INTEGER NOT NULL,
  whole INTEGER,
  arriving INTEGER,
  PRIMARY KEY (user_id, number)
) STRICT, WITHOUT ROWID;
INSERT INTO file_versions SELECT user_id, number, iif(min(arriving) = 0, 0, NULL), iif(max(arriving) = 1, 1, NULL)
  FROM file_parts GROUP BY user_id, number;
DROP TRIGGER small_pictures_go;
ALTER TABLE file_parts RENAME COLUMN arriving TO version;
`

const unanswered = `
-- Records that the assistant hasn't answered yet.
CREATE TABLE unanswered (
  row_id INTEGER PRIMARY KEY REFERENCES rows ON DELETE CASCADE
) STRICT;
`

const filesByTime = 'CREATE INDEX files_by_time ON files_let_go (since)'

/** Each runs once for a data folder, in this order. */
export const schemaSteps = [
  first,
  devicesByKey,
  editsInShort,
  smallPictures,
  filesLetGo,
  talks,
  entries,
  community,
  toldAgain,
  usedCodes,
  followersOfRows,
  chores,
  datedRecords,
  themes,
  quotes,
  commentsApart,
  fileVersions,
  unanswered,
  filesByTime,
]

function countReactions(target: 'post' | 'comment', kinds: string[]) {
  const follow = (when: string, row: 'new' | 'old', sign: '+' | '-') => `
CREATE TRIGGER ${target}_reactions_${when === 'INSERT' ? 'come' : 'go'} AFTER ${when} ON ${target}_reactions BEGIN
  UPDATE ${target}s SET ${kinds.map((kind) => `"${kind}" = "${kind}" ${sign} (${row}.kind = '${kind}')`).join(', ')}
    WHERE id = ${row}.${target}_id;
END;`
  return follow('INSERT', 'new', '+') + follow('DELETE', 'old', '-')
}
