import filled from 'material-icons/iconfont/material-icons.woff2?url'
import outlined from 'material-icons/iconfont/material-icons-outlined.woff2?url'

/** A font is fetched when the first icon of its kind is drawn. */
for (const [name, file] of Object.entries({ 'Icons Filled': filled, 'Icons Outlined': outlined })) {
  document.fonts.add(new FontFace(name, `url(${file})`, { display: 'block' }))
}
