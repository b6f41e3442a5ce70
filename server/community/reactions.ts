export type Reactions = ReturnType<typeof reactionsOf>

/** What a user thinks of a post or a comment, found among `own`, his reactions to several. */
export function reactionsOf(userId: number, id: number, own: Record<string, unknown>[]) {
  const kinds = own.filter((reaction) => reaction.id === id).map(({ kind }) => kind)
  const has = (kind: string) => kinds.includes(kind)
  return {
    id: 0,
    created_at: null,
    updated_at: null,
    user_id: userId,
    post_id: id,
    like: has('like'),
    dis_like: has('dis_like'),
    love: has('love'),
    favorite: has('favorite'),
    repost: has('report'),
    share: Number(has('share')),
    reply: 0,
  }
}
