/*
 * Turns a text table of class names and field names into a lookup, and answers whether a field
 * name is listed for a class or for one of its bases. The table is parsed at the first question,
 * and the result is kept for the rest of the run, so later questions cost one hash lookup for each
 * class on the way up, plus one for the name. The lookup holds views into the table's text instead
 * of strings of its own. A new entry therefore needs nothing but a change in the text, as long as
 * it keeps the form that the parser expects.
 */
#include "resources/templates/DroppedFields.h"

#include <unordered_map>
#include <unordered_set>

#include "platform/base/text.h"

namespace client {

namespace {

// Each class with its fields, in the order of the classes' names.
constexpr std::string_view kDropped = R"(
ActionController: _canChangeAction animatorDic _deviceLevel subpackagename subbg currRootType isDestory currState
ActiveAnimation: mAnim mLastDirection mDisableDirection mNotify mLoopEnable mAnimator mClip
AnchorPoint: _HasTarget rect _HasRect targetCam
AnimatedAlpha: mWidget mPanel
AnimatedColor: mWidget
AnimatedWidget: mWidget
AutoBoxCollider: boxcollider uiroot ratio panelW panelH originPos
AutoFullScreenBG: widget uiroot ratio panelW panelH originalW originalH
AutoPanelCenterPosition: mTransform lastCenter lastOffset
AutoUpdatePosition: uiRoot lastPos
AutoUpdateScale: uiRoot rootScale
BillBoardBehaviour: m_carmeraBack m_cameraUp m_cameraTf m_goTf m_layer m_bCameraIsFail m_bIsOutCamera
BloomPlus: iteration
BMFont: mDict m_IsInitDict
BMSymbol: mSprite mIsValid mLength mOffsetX mOffsetY mWidth mHeight mAdvance mUV
BoxCollider2DEx: m_wPos m_wExt m_axis m_box
BoxCollider2DQuickEx: m_wPos m_wExt
BoxColliderEx: m_wExt
BrightnessContrastGamma: m_material
BrightnessSetting: m_onBrightnessChanged
CameraPerRender: distorMapShader distorMapMat distorTexture target distortionObjs originMat nLayer lastTime
CameraRotation: m_LookDir
ChainBehaviour: mTime mCamera mCameraTransform mObjectTransform m_MeshFilter m_Renderer m_IsInited
ChatFaceLabel: faces animals posList facePool animaPool m_isPrePos m_isPreVoc m_isPreRedPacket1 m_isPreRedPacket2
  lowCount m_lineHeight m_fontSize m_isMulitLineFace _faceIds
Collider2DEx: m_bounds m_transform m_id m_posChg m_sclChg m_rotChg
Collider2DQuick: colliderRadius
ColliderBase: m_transform m_id m_posChg m_sclChg m_rotChg
ColliderEx: m_wPos m_axis m_bounds
ColorMaskAdd_o: m_material
ColorMaskFlow_o: m_material
CombinedBillBoard: m_material m_arrMat m_arrPosSet m_carmeraBack m_cameraUp m_carmeraBackOld m_cameraUpOld
CommonDragDropItem: OnDragCloneEndCallBack
CurveRangeAni: m_RangeValue m_RangeVector m_Mat m_bStop
CustomAnimationController: m_fStartTame m_bIsStart m_arrCombinedObject m_arrMaterial
CustomDepthTexture: colorRT depthRT mWidth mHeight onColorRTChanged
CutEffect: m_renderer
DebugOverdraw: sOverDrawView mDebugViewType mdicCameras m_bSceneFogSettings m_OverdrawShader m_OverdrawOpaqueOnly
  m_OverdrawTransparentOnly mbSupportComputerShader
DepthDistortEffectCamera: depthTexMain texMain
DepthDistortionEffect: newObj newCam depthDistortEffectCamera depthTexAll depthTexMain cutTex texMain NewCamWorld
DisplayCameraController: m_GameCamera m_LeftClickPositon m_RotateDelta isMove m_CarmeraPos fDis
EffectControl: m_fTime
EffectLODCollect: _IgnoreLod effList m_Id
EffectLODCollectExt: effList effListLod m_Id _IgnoreLod needUpdateLod
EffectMaterilBehaviour: m_mesh m_cameraTf m_drawEnable
EnvelopContent: mStarted
EventDelegate: TargetIdVx m_userID mCachedCallback mRawDelegate mCached
FaceCamera: m_CameraRot
GameDebugInfo: mGameGo mShowType mBuffer mInfo mFontStyle mRect mBGColor mLineCount mMaxLineCharCount mTime mvpDisplay
  mvPos barStrs isHideUI
GameObjectOption: _bRoot _op _childCount _bCreateShadow _bAccpteShadow _MeshNums _bNeedCollider _child _next _nextOri
  _bHasAnyAnimation extra extra1 extra2 _rootName _bVisible _ctrl _eWorldType _bChildOrderImportant _bNeedCull
  _fUpdateScale _iEngineObjectHandle _mapNeedBone m_bCacheTransform m_lisBoneName m_lisBone _bAnimtionChange
  _bPostChange _bExtraChange goo
GameObjectOption2D: _sg m_bHasSortingGroup m_bUseSortingGroup
Glow: m_effectObject m_effectCamera m_effectScript m_Material
GrassData: m_dTerrainData
HttpUtils: _actionlistLock
ImageLocalization: _lstLabel _uiTex _uiSp
ImageLocalizationEx: _uiWidget
Joystick: thisTrans mAreaTrans thumbTrans uiCamera pressed thumbWorldPos firstClickPos m_fingerId dirValue moveRate
  thumbXLoc thumbYLoc farPos intervalId
KerrowBehaviour: m_strType m_typeValue m_bClone
LabelLocalization: prefab_txt label
LanguageSelection: mList
LightSparkHelper: _vmat
LogCatch: playerID playerName randomID curFrameCheck curFrameLogNum curFrameLogNumError ErrorNum touchPress touchNum
  lastTouchTime logDatas errorDatas waitUploadList
MapMask: mScaleCoeX mScaleCoeY maskShader maskMaterial mbSupportCustomDepthTex mCustomColorRT mbNeedUpdateCamera
  fog1SpeedX fog1SpeedY fog2SpeedX fog2SpeedY cloud1SpeedX cloud1SpeedY groudSpeedX groudSpeedY
MaterialColor: m_Mat
MaterialUv: m_Mat m_PropertyName
MeshSize: v_OldSize m_vCurVertex m_Mesh
ModelSinMotion: initVec time
MonsterWarnEffect: m_preColor m_preRim mt
MovieView: mMovieFinishCallback
MyMenuList: isClick _touchID touch isShow boxcollider curState
MyProgressBar: m_panel size offset
MyReusableGrid: _itemLoadPath m_isLoading m_dynUid isResLoaded poolItems showItems cachedBounds originPanel
  leftBomWidget rightTopWidget totalSize itemSize scrollView originBounds isInit offsetDelta lastOffsetDelta dataCount
  loadCompleteId showItemId hideItemId lVo intArr tmpList tmpList1 tmpOffset tmpVec2 lastOffset tmpVec3 tmpBounds
  tranChildren
MyScrollViewControl: m_Panel
MyTree: dataList itemTitleList itemList itemIndex itemTitleIndex itemChildIndex callbackIdList
MyTreeItem: treeData itemClick _selected
MyTreeTitleItem: treeData itemClick isEqual
MyUIAnimationGroup: testScale testExtend
MyUIAnimationItemStruct: type isFix isAllScale isPartExtend targetCurve standardCurve
MyUIAnimationStruct: clip overrideControl standardCurve
MyUIButton: defaultTextColor defaultTextPos defaultTextEffectColor defaultBgPos m_isFirstInit
MyUIDragScrollView: mTrans mScroll mAutoFind mStarted mPressed
MyUIGrid: isResLoaded _itemLoadPath _poolList _poolFindIds m_dynUid _tweenStartPos transformFindIdDic
  DelayRepositionKey _customSetPos m_isLoading m_callBackId m_refresNum m_findIds m_refreshId m_curRefreshStep
  _tweenList
MyUIGridEx: isRegistDrag
MyUIIrregularSlider: m_ImgBaseWidth m_SecondImgBaseWidth m_MaxVal m_CurVal m_CurSecondVal m_Val curFGWidth
  curSecondFGWidth t1 t2 curFillAmount curFillAmountTwo tweenBeginTime firstChangeVal secondChangeVal stageNumList
  curStageRateList nextVal nextSecondVal preChangeTimeTwo changeFillTimerTwo changeFillTimer preChangeTime
MyUIScrollBar: pressType _intervalId
MyUIScrollView: GetSectionCallback callbakcID
MyUISlider: effectTransStartX m_MaxVal m_CurVal m_Val curFGWidth t1 curFillAmount itweenDelegate tweenBeginTime m_W1
  effectChangePosTimer curToMaxChangeVal curChangeVal maxFillTimer preFillChangeTime maxFillTimerTwo
  preFillChangeTimeTwo changeFillTimer preChangeTime
MyUITab: _mIndex selectHandlerId selectHandler preSelectIndex startPos tempHandler
MyUITable: isResLoaded _itemLoadPath _poolList _poolFindIds _tweenStartPos m_dynUid transformFindIdDic m_isLoading
  m_callBackId m_refresNum m_findIds _tweenList m_unactiveTrans xOffset yOffset
ObstacleDisappear: m_animation m_toDestroy m_time
PageComponent: frontPage pageHandler
PhoneMsgReceiver: cid
PlatCamera: m_CameraRot
PlayerEffectControl: ColorArry time nIndex bState bIsPlay myMat
PolygonCollider2DQuick: m_lines m_left m_right m_top m_bottom m_packed m_begin m_lastSide
PolygonCollider2DQuickEx: m_lines m_left m_right m_top m_bottom m_packed m_begin m_lastSide m_revSclX m_revSclY
PostEffectsBase: supportHDRTextures supportDX11 isSupported isEnable createdMaterials
PrefabBinder: init variableCaches isPrefabRoot
PrefabVariable: gObjId
PropertyBinding: mLastValue
PropertyReference: targetIdVx mField mProperty
RandTransform: m_bRotation m_x_cur m_y_cur m_z_cur m_xRotCur m_yRotCur m_zRotCur m_CurTime m_fCreateTime
  m_CreateObjList
Release: m_Engine m_EngineLoadProcess m_MapLoadProcess m_bEngineStart m_display m_npc m_mainRole _suit_test bBody hair
RotCamera: m_CameraTrans
SceneLightChecker: m_mapMat m_vMat m_iMatLen m_bUse m_bUseAll m_bNoLight m_bd m_radius m_pos
SceneLightInfo: m_bUsed m_ldata m_selfMat
SmokeTrailBehaviour: m_shakeSinPosIndex m_shakeSinCycle m_widthDeclineValue m_moveWidthDir m_curTime
  m_globalDeclineAlpha m_alphaDeclineEnable
SphereColliderEx: m_wRds
SplitSprite: mGridSprites
SpreadCamera: m_spread
SpringPanel: onFinished mPanel mTrans mDrag
SpringPosition: onFinished mTrans mThreshold mSv
SpriteAni_n: m_SpriteUv m_bStop m_fIntervalTime m_fCurTime m_iIndex
SpriteAni_o: v_TexName m_SpriteUv m_Mat m_PropertyName m_bStop m_fIntervalTime m_fCurTime m_iIndex
SpriteAni_s: m_SpriteUv m_bStop m_fIntervalTime m_fCurTime m_iIndex
SpriteLink_o: m_Tran m_Size m_ParentSize m_bActive m_bAlphaActive m_bEnableLinkRender m_bFirstRender
SpriteMesh_n: m_OldColor m_OldUvScale m_OldUvOffset m_OldUvRect m_Mat m_CurUvScale m_CurUvOffset
SpriteMesh_o: v_OldSize v_OldColor v_OldUvRect v_OldUvOffset m_vCurVertex m_vCurUv m_vCurColor m_SpriteMeshData
  v_VertexPoint v_UvPoint v_ColorPoint m_Mesh
SpriteMesh_s: m_OldColor m_OldUvOffset m_vCurUv m_vCurColor m_vSharedUv m_vSharedColor m_MeshRender m_Mesh
  m_SharedMesh m_bActive m_bFirstRender
SpriteSkinAni_o: m_SpriteUv m_Mat m_PropertyName m_bStop m_fIntervalTime m_fCurTime m_iIndex
SpriteSkinArea_o: v_TextureOffset v_TextureScale m_Mat m_PropertyName
test_camera_follow: _cmr _cmrBias
TrailBehaviour: sections m_meshVertices m_meshUv m_meshColors m_points m_drawWidthDirs m_meshTriangles m_meshRenderer
  m_meshMateril m_params m_minLifeTime m_preAddNodeTime m_startRunTime m_autoResetDistancePow2 m_minVertexDistancePow2
  m_preSectionPos m_preTruePos m_trueDir m_sectionIsChange m_inited
TskCompare: m_iShowIndex m_PathList1 m_PathList2 m_ShowObj1 m_ShowObj2
TskOrderLoad: m_iShowIndex m_PathList m_ShowObj
TskShow: m_iShowIndex m_ObjList
TweenAlpha: mCached mRect mMat mSr
TweenBezier: mTrans mRect
TweenCallback: onUpdate paramData luaOnUpdate
TweenColor: mCached mWidget mMat mLight mSr
TweenFill: mCached mSprite
TweenFOV: mCam
TweenHeight: mWidget mTable
TweenLetters: mLabel mLastLen mLetterOrder mLetter mCurrent
TweenOrthoSize: mCam
TweenPosition: mTrans mRect
TweenRotation: mTrans
TweenScale: mTrans mTable
TweenTransform: mTrans mPos mRot mScale
TweenVolume: mSource
TweenWidth: mWidget mTable
TypewriterEffect: mLabel mFullText mCurrentOffset mNextChar mReset mActive mFade
UI2DSprite: mPMA
UI2DSpriteAnimation: mCorvaSprite mPlumaSprite mUpdate
UIAnchor: mTrans mAnim mRect mRoot mStarted
UIAtlas: mPMA mSpriteIndices mSpriteIndicesCount
UIBasicSprite: mInnerUV mOuterUV imgLocEx
UIButton: mSprite mSprite2D mNormalSprite mNormalSprite2D
UIButtonColor: mStartingColor mDefaultColor mInitDone mWidget mState
UIButtonMessage: mStarted
UIButtonOffset: mPos mStarted mPressed
UIButtonRotation: mRot mStarted
UIButtonScale: mScale mStarted mStartTime mEndTime mPressed m_EffectState
UICamera: mCam mNextRaycast
UICenterOnChild: onFinished onCenter mScrollView mCenteredObject
UICenterOnSelect: sv offset timer startTimer panel
UIColorPicker: mTrans mUITex mTex mCam mPos mWidth mHeight
UIDragDropItem: mTrans mParent mCollider mCollider2D mCollider2DQuick mButton mRoot mGrid mTable mDragStartTime
  mDragScrollView mPressed mDragging mTouch
UIDraggableCamera: mCam mTrans mPressed mMomentum mBounds mScroll mRoot mDragStarted
UIDragObject: mPlane mTargetPos mLastPos mMomentum mScroll mBounds mTouchID mStarted mPressed
UIDragResize: mPlane mRayPos mLocalPos mWidth mHeight mDragging
UIDragScrollView: mTrans mScroll mAutoFind mStarted mPressed
UIDrawCall: onCreateDrawCall widgetCount depthStart depthEnd manager panel clipTexture alwaysOnScreen verts uvs cols
  norms tans uv2 mMaterial mTexture mAlphaTexture mShader mDynamicMat shaderName mClipCount mTextureClip mLegacyShader
  mRebuildMat mRenderQueue mSortingOrder mSortingGroup mHasSortingGroup mPanelAlphaMix mShadowMode mTrans mMesh
  mFilter mRenderer mBlock mIndices mTriangles isDirty mIsNew isRectRender mIsUVScroll m_bUseFilterMode m_filterMode
  m_onRender
UIEffectClip: m_TargetPanel matList cr localPos clocalToWorldMatrix
UIEffectSortOrderBind: m_SortOrder list
UIEventListener: m_onSubmit m_onBeforeClick m_onClick m_onAfterClick m_onDoubleClick m_onDrag m_onPress m_onTooltip
  m_onKey m_onDrop m_onDragEnd m_onDragOut m_onDragOver m_onDragStart m_onScroll m_onSelect m_onHover _luaClickVo
UIFont: mSprite mPMA mPacked
UIGrid: onReposition onCustomSort mReposition mPanel mInitDone
UIInput: onValidate OnSpeKeyDown mDefaultText mDefaultColor mDoInit mAlignment mLoadSavedValue mCam mEllipsis
  mSelectionStart mSelectionEnd mHighlight mCaret mBlankTex mNextBlink mLastAlpha mCached mSelectMe mSelectTime
  mStarted
UIKeyBinding: mIgnoreUp mIsInput mPress
UIKeyNavigation: mStarted
UILabel: mActiveTTF mDensity mShouldBeProcessed mProcessedText mPremultiply mCalculatedSize mScale mFinalFontSize
  mLastWidth mLastHeight mhasLinkText mIsOveredLink mOveredLogDefString mIsOveredLable mHDDefaultFontScale
  mHDTargetFontScale mHDTargetFontSize customModifier
UILabelExt: mActiveTTF mDensity mShouldBeProcessed mProcessedText mPremultiply mCalculatedSize mScale mFinalFontSize
  mLastWidth mLastHeight mTextChange mLockTextChange
UILocalize: mStarted
UIMaterial: _material _sharedMaterial _renderer
UIMergerDrawCall: m_isSupportMergerState mergerList m_supportMergerTexNum m_mergerSrcShaderName m_mergerDestShaderName
  m_mergerComplexShaders m_hasMergerVertsCount m_hasMergerWidgetNum
UIOrthoCamera: mCam mTrans
UIPanel: onGeometryUpdated onCreateMaterial onCreateDrawCall onClipMove drawCallClipRange worldToLocal mMin mMax
  mMatrixFrame widgets drawCalls dcBias vEffect vEffectBias iCurBias mDCSortOrder mRebuild mResized mSortWidgets
  mUpdateScroll mHasUIScrollView mHasMoved mForced mOnRender mAlphaFrameID mLayer mParentPanel
UIParameter: mValue
UIPlayAnimation: mStarted mActivated dragHighlight
UIPlaySound: mIsOver
UIPlayTween: mTweens mStarted mActive mActivated
UIPopupList: itemData mPanel mBackground mHighlight mHighlightedLabel mLabelList mBgBorder mSelection mOpenFrame
  startingPosition mLegacyEvent mExecuting mTweening mUseDynamicFont mStarted source
UIProgressBar: m_onDragFinished mStarted mTrans mIsDirty mCam mOffset
UIRect: mIsAnchored mGo mTrans mChildren mChanged mParentFound mUpdateAnchors mUpdateFrame mAnchorsCached mRoot
  mParent mRootSet mCam mStarted finalAlpha bHasParent
UIRoot: mTrans
UISavedOption: mList mCheck mSlider
UIScrollBar: mListenersFG
UIScrollView: m_onDragStarted m_onDragFinished m_onMomentumMove m_onStoppedMoving m_onDragingMoving mTrans mPanel
  mPlane mLastPos mStartPos mPressed mMomentum mScroll mBounds mCalculatedBounds mShouldMove mIgnoreCallbacks mDragID
  mDragStartOffset mDragStarted mStarted centerOnChild
UISlider: mListenersBG mListenersThumb
UISprite: mSprite mSpriteSet
UISpriteAnimation: mSprite mDelta mActive mSpriteNames
UIStretch: mTrans mAnim mRect mRoot mStarted mWidget mSprite mPanel
UITable: onReposition onCustomSort mPanel mInitDone mReposition
UITextList: mSeparator mScroll mTotalLines mLastWidth mLastHeight mParagraphs
UITexture: mPMA
UIToggle: validator mIsActive mStarted
UITooltip: mTooltip mTrans mTarget mCurrent mPos mSize mWidgets
UITweener: mStarted mStartTime mDuration mAmountPerDelta mFactor mTemp
UIViewport: mCam
UIWidget: mAwakeColor panelIndex isUVScrollWidget isRectRender onChange onPostFill mOnRender hitCheck panel bHasPanel
  geometry fillGeometry mPlayMode mLocalToPanel mIsVisibleByAlpha mIsVisibleByPanel mIsInFront mLastAlpha
  mMoved drawCall mMergerIndex mCorners mMatrixFrame mOldV0 mOldV1 m_uiscale m_fLastAbsSize m_tran m_ptran
  m_fUIRootScale m_fUICameraSize m_fTrueCameraSize m_fRadius m_vOrigScale m_vOrigPScale mAlphaFrameID
UIWrapContent: onInitializeItem mTrans mPanel mScroll mHorizontal mFirstTime mChildren
VarnelAudioSource: _audio
VarnelAudioSourceFMOD: m_is3D m_instance AllowFadeout minDistance maxDistance m_iTimelinePosition _bFmodPause
VarnelCameraHelper: _cmrData _cmr _rt _up _fwd _bias _used _lastDisplayID _lastFwd _forceRefresh _csvwp
)";

using Names = std::unordered_set<std::string_view>;

// The form that the table must keep: a class name with the colon directly after it, then white
// space, then its fields. With "Foo : a" the word "Foo" would become a field of the class before,
// and "a" would go to a class with an empty name. With "Foo:a" the whole word would become a field
// of the class before. Neither slip is reported here; it shows later, when a template names a
// field that is then not found.
std::unordered_map<std::string_view, Names> readDropped() {
  // Keys and set members are string_views, so the text they point into must live as long as the
  // map. kDropped is a string literal, which lasts for the whole run. A table read into a local
  // string would leave the map with dangling views once this function returns.
  std::unordered_map<std::string_view, Names> classes;
  // The set of the class that was named last; the words that follow go there. It stays null until
  // the first class name, so the table has to begin with one. The pointer remains valid while more
  // classes are added, because an unordered_map may rehash but doesn't move its elements.
  Names* fields = nullptr;
  // Spaces and line ends both separate words, and empty pieces are dropped. So the line break at
  // the start of the table and the indent of continued lines leave no trace, and a long list may
  // go on over several lines: lowCount still belongs to ChatFaceLabel. For example,
  // "AnimatedAlpha: mWidget mPanel" gives three words. The first has 14 characters and ends with a
  // colon, so its first 13 become the key, and the other two go into its set. A tab is not a
  // separator and would stick to its word.
  for (const std::string_view word : splitViews(kDropped, " \n", Empty::Drop))
    if (word.ends_with(':'))
      fields = &classes[word.substr(0, word.size() - 1)];
    else
      fields->insert(word);
  // A class that is named twice gets one set with the fields of both entries, since operator[]
  // finds the set that is there already. A field that is repeated within a class is kept once. The
  // order of the table has no effect on the result.
  return classes;
}

}  // namespace

// The answer depends on the class and not on the name alone: mPanel is listed for AnimatedAlpha
// but not for AnimatedColor, so the same name can be dropped for one and refused for the other. It
// doesn't look at the fields that the class really has. ReflectionConstructor::Set asks for those
// first and comes here when there is none, so an entry can't hide a field that the class has
// gained since.
bool IsDroppedField(const ClassInfo& type, std::string_view name) {
  // Built by the first call and shared by the later ones. C++ runs the initializer of a local
  // static once, even if several threads arrive together, and the map is const afterwards, so
  // lookups need no lock. Without static the whole table would be parsed again for each unknown
  // name.
  static const std::unordered_map<std::string_view, Names> classes = readDropped();
  // Goes from the class itself up through its bases until base() gives null. The table lists a
  // field with the class that declares it, so a derived class doesn't have to repeat it. If
  // UIButton derives from UIButtonColor, for instance, mState isn't in UIButton's own entry but is
  // found one step later in that of UIButtonColor.
  for (const ClassInfo* at = &type; at; at = at->base()) {
    const std::string_view full = at->name();
    // The table has names without a namespace, so what stands before the last dot is cut off:
    // "a.b.UIGrid" has its last dot at 3, and the key starts at 4. Without a dot rfind gives npos,
    // and npos + 1 wraps round to 0, which keeps the whole name. Two classes that differ in the
    // namespace alone share an entry.
    const auto found = classes.find(full.substr(full.rfind('.') + 1));
    // A class without an entry, or with one that lacks the name, doesn't end the search; its bases
    // are still tried. This is why the result is returned from here only when it is true. Names
    // are compared exactly, with upper and lower case and leading underscores: "mTrans" doesn't
    // match "mtrans".
    if (found != classes.end() && found->second.contains(name)) return true;
  }
  // Neither the class nor a base lists the name. Set then throws BadData, so a field that is
  // missing from the table by mistake shows as a refused template and not as a value that silently
  // disappears.
  return false;
}

}  // namespace client
