/** A picture of the app. Stored texts and server data know it by its path. */
export interface Asset {
  readonly path: string
  readonly url: string
  /** Drawn in the colour of the text around it, unless another is given. */
  readonly isIcon: boolean
}

type Stem<File extends string> = File extends `${infer Name}.${string}` ? Name : never
type Folder<File extends string> = { readonly [F in File as Stem<F>]: Asset }

/** All pictures are served as vector files, whatever ending their path has. */
function asset(path: string, isIcon: boolean): [string, Asset] {
  const stem = path.slice(0, path.lastIndexOf('.'))
  return [stem.slice(stem.lastIndexOf('/') + 1), { path, url: `/${stem}.svg`, isIcon }]
}

function folder<const File extends string>(path: string, pictures: File[], icons: File[] = []) {
  const entries = [
    ...pictures.map((file) => asset(`${path}/${file}`, false)),
    ...icons.map((file) => asset(`${path}/${file}`, true)),
  ]
  return Object.fromEntries(entries.sort(([a], [b]) => (a < b ? -1 : 1))) as Folder<File>
}

export const assets = {
  duskleaf: folder('assets/duskleaf', [
    'applogo150.png',
    'button_home_live_light.svg',
    'button_home_search_light.svg',
    'button_home_writenote_light.svg',
    'chat_background_dark.png',
    'chat_background_light.png',
    'diary_day_background.png',
    'diary_day_background_dark.png',
    'diary_yeye.png',
    'duskleaf_nav_my.png',
    'duskleaf_nav_my_selected.png',
    'duskleaf_nav_record.png',
    'duskleaf_nav_record_selected.png',
    'duskleaf_nav_vlog.png',
    'duskleaf_nav_vlog_selected.png',
    'empty_comment.png',
    'gallery_review.png',
    'guide_top.png',
    'guide_top_2.png',
    'guide_top_3.png',
    'guide_welcome_background.png',
    'home_background.svg',
    'homepage_post_cell_content.png',
    'homepage_post_cell_content_right.png',
    'homeTopBackgroundLight.png',
    'icon_dark_chat.png',
    'icon_dark_search.png',
    'icon_dark_write.png',
    'login_background.png',
    'login_yeye.svg',
    'men.png',
    'mobile_background.png',
    'nav_my_dark.svg',
    'nav_my_selected_dark.svg',
    'nav_records_dark.svg',
    'nav_records_selected_dark.svg',
    'nav_vlog_dark.svg',
    'nav_vlog_selected_dark.svg',
    'navXinkong.png',
    'navXinkong_dark.png',
    'navXinkong_selected.png',
    'personal_center_yeye.png',
    'phone_yeye.svg',
    'postHomeIconLike.svg',
    'postHomeIconTheme.svg',
    'profile_top_background.png',
    'profile_top_background_dark.svg',
    'profile_top_yeye.png',
    'time_book_today.png',
    'time_book_today_dark.png',
    'time_top_background.png',
    'time_top_background_dark.svg',
    'vip_yeye.png',
    'welcome_sex_man.svg',
    'welcome_sex_man_selected.svg',
    'welcome_sex_woman.svg',
    'welcome_sex_women_selected.svg',
    'women.png',
    'xinkong_title.svg',
    'xinkong_top.png',
    'xinkong_top_dark.svg',
    'yeye.svg',
    'yeye_dialog.svg',
  ], [
    'apparel.svg',
    'drag_indicator.svg',
    'edit_square.svg',
    'icon_add.svg',
    'icon_arrow.svg',
    'icon_back.svg',
    'icon_camera.svg',
    'icon_check.svg',
    'icon_color_lens.svg',
    'icon_deactivate.svg',
    'icon_delete.svg',
    'icon_eye_slash.svg',
    'icon_gallery.svg',
    'icon_heat.svg',
    'icon_keyboard.svg',
    'icon_keyboard_hide.svg',
    'icon_logout.svg',
    'icon_mic.svg',
    'icon_new_tags.svg',
    'icon_photo_library.svg',
    'icon_search.svg',
    'icon_send_ai.svg',
    'icon_send_rounded.svg',
    'icon_session.svg',
    'icon_settings.svg',
    'icon_star.svg',
    'icon_tag.svg',
    'icon_tag_entity.svg',
    'icon_time_top.svg',
    'icon_title.svg',
    'icon_uncheck.svg',
    'icon_volume.svg',
  ]),
  post: folder('assets/duskleaf/post', [], [
    'iconComment.svg',
    'iconListMode.svg',
    'iconListMode2.svg',
    'iconLove.svg',
    'iconMessage.svg',
    'iconReport.svg',
    'iconStar.svg',
  ]),
  profile: folder('assets/duskleaf/profile', [], [
    'icon_contact_us.svg',
    'icon_fingerprint_unlock.svg',
    'icon_invite_friends.svg',
    'icon_like_pelloq.svg',
    'icon_privacy_policy.svg',
    'icon_user_agreement.svg',
  ]),
  stories: folder('assets/duskleaf/stories', [
    'bear.svg',
    'birthday.svg',
    'compass.svg',
    'cup.svg',
    'graduation.svg',
    'postcard.svg',
  ]),
  templates: folder('assets/duskleaf/templates', [
    'accounting.svg',
    'accounting_dark.svg',
    'diary.svg',
    'diary_dark.svg',
    'gallery.svg',
    'gallery_dark.svg',
    'tags.svg',
    'tags_dark.svg',
  ]),
  images: folder('assets/images', [
    'avatar.png',
    'logo.png',
    'onboard_one.png',
    'onboard_three.png',
    'onboard_two.png',
  ], [
    'wechat_logo.png',
  ]),
  svg: folder('assets/svg', [
    'apple.svg',
    'baby.svg',
    'baby_bottle.svg',
    'baby_diapers.svg',
    'baby_head_circumference.svg',
    'baby_icon.svg',
    'baby_milking_machine.svg',
    'baby_record.svg',
    'baby_sleep.svg',
    'baby_weight.svg',
    'dad.svg',
    'grandfather.svg',
    'grandmother.svg',
    'heart.svg',
    'mom.svg',
    'pregnant.svg',
    'pregnant_notes.svg',
    'preparing.svg',
  ], [
    'live_photo.svg',
  ]),
}

const byPath = new Map(Object.values(assets).flatMap((group) => Object.values<Asset>(group)).map((a) => [a.path, a]))

export const assetAt = (path: string) => byPath.get(path)
