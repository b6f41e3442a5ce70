/** What somebody thinks of a post or a comment, from the kinds that are stored, such as "love,favorite". */
export function reactionsOf(userId: number, targetId: number, kinds: string | null) {
  const own = new Set(kinds?.split(','))
  return {
    id: 0,
    created_at: null,
    updated_at: null,
    user_id: userId,
    post_id: targetId,
    like: own.has('like'),
    dis_like: own.has('dis_like'),
    love: own.has('love'),
    favorite: own.has('favorite'),
    repost: own.has('report'),
    share: Number(own.has('share')),
    reply: 0,
  }
}
